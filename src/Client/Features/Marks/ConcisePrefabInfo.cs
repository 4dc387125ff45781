using System.Globalization;
using System.Numerics;

namespace Orrin.Client.Features;

/// <summary>A row with an attribute that can be refined. It shows each gain for a moment.</summary>
[Layout("MarkerPanel/Root/Side/ConcisePanel/ConcisePrefabInfo")]
public sealed class ConcisePrefabInfo : SubPanelLogic
{
    private const float GainSeconds = 1;

    private double? _gainEnds;

    public Attri? Attribute { get; private set; }

    /// <summary>Whether the attribute has reached its limit.</summary>
    public bool isMax => Attribute is { canBreak: true };

    /// <param name="next">What the attribute will be at the next star; 0 when there is none.</param>
    public void Show(Attri attribute, float next)
    {
        Attribute = attribute;
        int total = attribute.value + attribute.haveValue, max = attribute.conciseMax + attribute.haveValue;
        BindText(Need<Text>("propName"), attribute.propName);
        Need<Text>("propNum").Content = isMax ? $"{total}" : $"{total}/{max}";
        Need<Slider>("Slider").Value = max == 0 ? 1 : (float)total / max;
        Need("nextProp").Active = isMax && next > total;
        Need<Text>("nextProp").Content = string.Create(CultureInfo.InvariantCulture, $"→ {next}");
    }

    /// <summary>Shows what refining has brought; nothing for an attribute that stayed as it was.</summary>
    /// <param name="critical">The factor of a critical success, else 1.</param>
    public void InitAttrList(IReadOnlyList<Attri> gains, int critical)
    {
        int gain = gains.FirstOrDefault(candidate => candidate.type == Attribute?.type)?.value ?? 0;
        Text text = Need<Text>("addProp");
        text.Node.Active = gain > 0;
        _gainEnds = gain > 0 ? World.Clock.Time + GainSeconds : null;
        text.Content = critical > 1 ? LabelTool.YellowString($"+{gain * critical}") : LabelTool.BattleGreen($"+{gain}");
        text.Node.LocalScale = new Vector3(critical > 1 ? 1.2f : 1);
    }

    protected override void OnOpen(params object?[] args) => InitAttrList([], 1);

    protected override void OnFrame()
    {
        if (!(World.Clock.Time > _gainEnds))
            return;
        _gainEnds = null;
        Need("addProp").Active = false;
    }
}
