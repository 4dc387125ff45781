using System.Numerics;
using Orrin.Client.Resources;
using Orrin.Client.Scene.Weather;

namespace Orrin.Client.Scene.Stages;

/// <summary>A player on the green of Willow Ford in a shower.</summary>
public sealed class RainStage() : RainyPlace(new(123, 92))
{
    protected override void SetCamera()
    {
        Look(new(112, 3.2f, 84), new(122, 1.2f, 93));
        AddRunner(1, "11", 3, new(117, 87.5f), new(124, 94));
        AddNpc("farmer", 120, 95, 200);
    }
}

/// <summary>Rain on the river below the bridge, and a player who wades through it.</summary>
public sealed class RainyRiverStage() : RainyPlace(new(76, 84))
{
    protected override void SetCamera()
    {
        Look(new(88, 3.4f, 78), new(76, 1.2f, 72), view: 48);
        AddRunner(1, "21", 1.5f, new(82.5f, 70), new(79, 60)).mVisualTrans!.AddComponent<Wader>();
    }

    private sealed class Wader : Component
    {
        protected override void OnFirstFrame() => StartRoutine(Wade());

        private IEnumerator<Wait?> Wade()
        {
            while (WaterScript.Surface is { } surface)
            {
                Ripple.CreateRippleGameObject(Node.Position with { Y = surface + 0.04f });
                yield return Wait.Seconds(0.5f);
            }
        }
    }
}

/// <summary>A roof that keeps the rain off.</summary>
public sealed class ShelterStage() : RainyPlace(new(-47, -112))
{
    protected override void SetCamera()
    {
        AddNpc("lady", -47, -112, 200);
        Look(new(-42, 3.4f, -119), new(-47, 2, -112));
    }
}

/// <summary>A part of the valley in the rain.</summary>
public abstract class RainyPlace(Vector2 position) : PlaceStage(3011, position)
{
    protected sealed override void Open()
    {
        SetCamera();
        ResourceManagerEx.LoadRes("Prefabs/Effect/Scene/EScene_Rain",
            loaded => CacheObjects.Instantiate(loaded[0])!.GetComponent<Shower>()!.change = 0.01f, LoadedWeight.High, TYPERES.ETE_PREFAB);
    }

    protected abstract void SetCamera();
}
