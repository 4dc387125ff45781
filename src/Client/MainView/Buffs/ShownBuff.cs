using Orrin.Client.Combat;
using Orrin.Client.Features.Activities;

namespace Orrin.Client.MainView.Buffs;

/// <summary>A buff of the role or the bonus of an event, with its icon and its row in the list.</summary>
public sealed class ShownBuff(BufferClinet row, float duration, Func<float> getRemaining)
{
    public ShownBuff(BufferDataViewObjectItem buff) : this(buff.bufferClient, buff.miLifeTime / 1000f, () => buff.remianTime) { }

    public ShownBuff(EventBuffRecordItem buff, BufferClinet row) : this(row, 0, () => buff.remianTime) { }

    public BufferClinet Row => row;

    public bool IsDebuff => row.BuffAddType != 0;

    /// <summary>The remaining seconds, rounded up.</summary>
    public int Seconds => (int)Math.Ceiling(getRemaining());

    /// <summary>The remaining share of its duration, from 0 to 1; 1 if the duration is unknown.</summary>
    public float RemainingShare => duration > 0 ? Math.Clamp(getRemaining() / duration, 0, 1) : 1;

    /// <summary>The seconds that its icon shows.</summary>
    public int ShownSeconds { get; set; }

    public BuffItemInfo? Icon { get; set; }

    public BuffPrefabInfo? ListRow { get; set; }
}
