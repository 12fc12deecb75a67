// The list of input methods.
#pragma once

class QWidget;

void inputMethod_Next(QWidget* edit);           // null allowed; after the last method comes the first
