namespace Orrin.Client.Scene.Stages;

/// <summary>The river, seen from the bridge of Willow Ford: herons rise, and a boat comes down.</summary>
public sealed class RiverLifeStage() : PlaceStage(3011, new(76, 84))
{
    private const double EffectIntervalSeconds = 14;

    protected override void Open()
    {
        Look(new(73, 9, 86), new(83, 3, 122), view: 60);
        Scene.mainCamera!.Node.AddComponent<EffectStarter>();
    }

    /// <summary>Starts the effects more often than in the game.</summary>
    private sealed class EffectStarter : Component
    {
        private double _nextTime;

        protected override void OnFrame()
        {
            if (World.Clock.Time < _nextTime)
                return;
            List<SceneSpecialEffects> effects = [];
            GameScene.root.Node.GetComponentsBelow(effects);
            effects.ForEach(static effect => effect.PlayObject());
            _nextTime = World.Clock.Time + (effects.Count > 0 ? EffectIntervalSeconds : 0);
        }
    }
}
