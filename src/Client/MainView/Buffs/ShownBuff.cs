using Orrin.Client.Combat;
using Orrin.Client.Features.Activities;

namespace Orrin.Client.MainView.Buffs;

/// <summary>A buff as the player sees it: one on his role, or the bonus of an event.</summary>
public sealed class ShownBuff(BufferClinet row, float whole, Func<float> left)
{
    public ShownBuff(BufferDataViewObjectItem buff) : this(buff.bufferClient, buff.miLifeTime / 1000f, () => buff.remianTime) { }

    public ShownBuff(EventBuffRecordItem buff, BufferClinet row) : this(row, 0, () => buff.remianTime) { }

    public BufferClinet Row => row;

    public bool IsCurse => row.BuffAddType != 0;

    /// <summary>The seconds left, a begun one counted as a whole one.</summary>
    public int Seconds => (int)Math.Ceiling(left());

    /// <summary>The part of its time that is left, 0 to 1.</summary>
    public float Part => whole > 0 ? Math.Clamp(left() / whole, 0, 1) : 1;

    /// <summary>The seconds that its icon shows.</summary>
    public int Told { get; set; }

    public BuffItemInfo? Icon { get; set; }

    public BuffPrefabInfo? Line { get; set; }
}
