namespace Orrin.Engine.Drawing.Effects;

/// <summary>A component that plays a part of an effect. It can restart, so that effects can be pooled.</summary>
[EngineInterface]
public interface IEffectPart
{
    /// <summary>Plays from the beginning.</summary>
    void Restart();
}
