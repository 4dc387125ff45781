namespace Orrin.Client.Features.Dungeons;

/// <summary>A quiz.</summary>
public sealed partial class AnswerPanel : PanelLogic;
