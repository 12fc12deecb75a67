#pragma once

void powerled_Init();
