using Orrin.Engine;

namespace Orrin.Client.Quests;

/// <summary>Lets people in the scene talk by themselves.</summary>
public partial class CNpcTalkControl : Component;
