namespace Orrin.Engine.Drawing.Effects;

/// <summary>A component that plays something of an effect by itself, so that a pooled effect can start anew in place.</summary>
[EngineInterface]
public interface IEffectPart
{
    /// <summary>Plays from the beginning, as if the effect had just been made.</summary>
    void Restart();
}
