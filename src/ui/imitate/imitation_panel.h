#pragma once

class CMainFrame;

// The panel that makes a picture take on the colours and light of another, and its command.
void AddImitationPanel(CMainFrame& frame);
