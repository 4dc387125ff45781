namespace Orrin.Client.Features.Chat;

/// <summary>The chat.</summary>
public sealed partial class ChatPanel : PanelLogic;
