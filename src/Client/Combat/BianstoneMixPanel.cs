namespace Orrin.Client.Combat;

/// <summary>Lets the player choose what mixing bian stones has brought. Opens with a <see cref="MeridianItem"/>.</summary>
public sealed partial class BianstoneMixPanel : PanelLogic;
