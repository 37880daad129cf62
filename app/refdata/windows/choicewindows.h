#pragma once

/// Lets the windows frmCLASSquantity and frmIpCardUsage answer their questions.
void registerReferenceDataWindows();
