// The factory test of the phone: for now a plain page.
#pragma once
void TestMode_Init();
void TestMode_TestBegin();
bool TestMode_IsTestRunning();                  // any thread, also before TestMode_Init
