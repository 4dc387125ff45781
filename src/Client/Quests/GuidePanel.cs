using Orrin.Client.Ui;

namespace Orrin.Client.Quests;

/// <summary>Shows the player how things are done.</summary>
public sealed partial class GuidePanel : PanelLogic;
