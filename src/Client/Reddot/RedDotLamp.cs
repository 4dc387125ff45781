using Kind = Orrin.Client.Reddot.RedPointTiperManager.RedPointTippperKind;

namespace Orrin.Client.Reddot;

/// <summary>
/// Shows the "RedPoint" on its node while a red dot shows, also after the role has changed. Layouts name the dot: <c>class="RedDotLamp"
/// kind="GuildRedPointTipper"</c>.
/// </summary>
public sealed class RedDotLamp : Component
{
    public Kind Kind { get; set; }

    protected override void OnFrame()
    {
        if (Node.Find("RedPoint") is { } point)
            point.Active = RedPointTiperManager.GetRedPointTipper(Kind)?.ShowRed == true;
    }
}
