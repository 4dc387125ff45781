namespace Orrin.Client.Quests;

/// <summary>Leads through dialogues.</summary>
public partial class DialogControl : Component;
