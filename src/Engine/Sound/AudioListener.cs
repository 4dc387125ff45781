namespace Orrin.Engine.Sound;

/// <summary>The ears of the player. Of several, the one enabled last hears.</summary>
public sealed class AudioListener : Component;
