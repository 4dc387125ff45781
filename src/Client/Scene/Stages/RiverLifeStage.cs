namespace Orrin.Client.Scene.Stages;

/// <summary>Herons rise at the bridge of Willow Ford, and a boat comes down the river.</summary>
public sealed class RiverLifeStage() : PlaceStage(3011, new(76, 84))
{
    private const double Often = 14;

    protected override void Open()
    {
        Look(new(73, 9, 86), new(83, 3, 122), view: 60);
        Scene.mainCamera!.Node.AddComponent<Caller>();
    }

    /// <summary>Lets all of it come sooner than in the game.</summary>
    private sealed class Caller : Component
    {
        private double _next;

        protected override void OnFrame()
        {
            if (World.Clock.Time < _next)
                return;
            List<SceneSpecialEffects> places = [];
            GameScene.root.Node.GetComponentsBelow(places);
            places.ForEach(static place => place.PlayObject());
            _next = World.Clock.Time + (places.Count > 0 ? Often : 0);
        }
    }
}
