using Orrin.Client.Objects;
using Orrin.Engine;

namespace Orrin.Client.Units;

/// <summary>A bar at the top of the screen for the health of a boss or a target, in several lines one behind the other.</summary>
public sealed class BossStatusUI : Component
{
    public void UpdateActiveObj(CGameObject? obj) => Unbuilt.Here();

    public void HideMain() => Unbuilt.Here();
}
