#pragma once
void TestMode_Init();
void TestMode_TestBegin();
bool TestMode_IsTestRunning();
