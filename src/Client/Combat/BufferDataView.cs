/*
 * Mirrors the server's container of buffs in a dictionary keyed by slot and keeps the effects on
 * the role's model in step with it. The container's callbacks add, update and remove entries, then
 * play or remove the effect and raise the matching listener. An effect lasts while IsShown finds a
 * buff that names it, so the dictionary has to be up to date before an effect is played or judged
 * unused.
 */
using Orrin.Client.Presentation;
using Orrin.Client.Records;
using Orrin.Client.Units;
using Orrin.Framework.Objects;

namespace Orrin.Client.Combat;

/// <summary>The buffs of the player's role that have an icon, and their effects on its model.</summary>
public sealed class BufferDataView() : DataViewListener(DataViewRecordNameDefine.VIEWPORT_BUFFER)
{
    private const string MoveBuff = "Buff_Move_005";
    private const string MoveEffect = "EBuff_Buff05";

    private static readonly string[] s_noReactionBuffs = ["Buff_Bati_003", "Buff_Bati_004", "Buff_Bati_005"];

    /// <summary>
    /// A buff names just the first effect; the second is played and removed along with it.
    /// </summary>
    private static readonly (string First, string Second) s_pairedEffects = ("EBuff_Buff01_1", "EBuff_Buff01_2");

    public readonly Listeners<BufferDataViewObjectItem> mBuffAdd = new();

    /// <summary>Raised when a buff starts again.</summary>
    public readonly Listeners<BufferDataViewObjectItem> mBuffChange = new();

    /// <summary>Raised before a single buff is removed.</summary>
    public readonly Listeners<BufferDataViewObjectItem> mBuffRemove = new();

    /// <summary>The buffs by their slots in the container.</summary>
    public readonly SortedDictionary<int, BufferDataViewObjectItem> buffDataViewObjectItems = [];

    /// <summary>
    /// Looks at every stored buff, harmful or not, and compares the ID of its template row.
    /// </summary>
    public bool IsContainerDebuff(string id) => buffDataViewObjectItems.Values.Any(buff => buff.bufferClient.ID == id);

    public bool IsContainMoveBuff() => IsContainerDebuff(MoveBuff);

    /// <summary>Whether a buff suppresses the animation that a hit causes.</summary>
    public bool IsSkillBuff() => buffDataViewObjectItems.Count > 0 && Array.Exists(s_noReactionBuffs, IsContainerDebuff);

    /// <summary>
    /// Does nothing unless the move buff is present and its effect is found on the role.
    /// </summary>
    public void SetMoveEffectState(bool flag)
    {
        if (IsContainMoveBuff() && EffectControl.GetEffectObjByEffectName(ObjectManager.mRole, MoveEffect).OrNull() is { } effect)
            effect.Active = flag;
    }

    public override void on_create_view(IGameView view) => Clear();

    public override void on_delete_view() => Clear();

    public override void on_view_addObject(IGameObject obj, int index)
    {
        string id = obj.Text("Config");
        // A buff without a template row, or with IfShowOnUI 0, is not stored, so later callbacks
        // for its slot find no entry and return.
        if (TemplateManager.GetTemplateData<BufferClientData>()?.GetTemplate(id) is not { } row || row.IfShowOnUI == 0)
            return;

        var buff = new BufferDataViewObjectItem { bufferID = id, objIndex = index, bufferClient = row };
        (buff.miLifeTime, buff.mlAddTime) = (obj.Int("LifeTime"), obj.Long("AddTime"));
        // Must come before PlayBuffEffect, whose condition looks for the effect among the stored
        // buffs.
        buffDataViewObjectItems[index] = buff;
        PlayBuffEffect(buff);
        mBuffAdd.Raise(buff);
    }

    public override void on_view_removeObject(IGameObject obj, int index)
    {
        if (!buffDataViewObjectItems.TryGetValue(index, out BufferDataViewObjectItem? buff))
            return;
        // Listeners still find the buff in the dictionary at this point.
        mBuffRemove.Raise(buff);
        buffDataViewObjectItems.Remove(index);
        // Checked after the entry is gone: if two buffs share an effect, removing one keeps the
        // effect for the other.
        if (!IsShown(buff.bufferClient.Resource))
            RemoveEffect(buff.bufferClient.Resource);
    }

    protected override void on_view_object_prop_changed(IGameObject obj, int index, string strName)
    {
        if (!buffDataViewObjectItems.TryGetValue(index, out BufferDataViewObjectItem? buff))
            return;
        (buff.bufferID, buff.miLifeTime) = (obj.Text("Config"), obj.Int("LifeTime"));
        // An unchanged start time means the buff has not started again. If only LifeTime goes from
        // 5000 to 8000, remianTime grows by 3 seconds, but the effect isn't replayed and
        // mBuffChange isn't raised.
        if (buff.mlAddTime == obj.Long("AddTime"))
            return;
        buff.mlAddTime = obj.Long("AddTime");
        PlayBuffEffect(buff);
        mBuffChange.Raise(buff);
    }

    /// <summary>Shows the effects of all buffs on a new model.</summary>
    internal void ShowEffects()
    {
        foreach (BufferDataViewObjectItem buff in buffDataViewObjectItems.Values)
            PlayBuffEffect(buff);
    }

    /// <summary>
    /// Leaves the dictionary as it is, so ShowEffects can play the same effects again on another
    /// model.
    /// </summary>
    internal void RemoveEffects()
    {
        foreach (BufferDataViewObjectItem buff in buffDataViewObjectItems.Values)
            RemoveEffect(buff.bufferClient.Resource);
    }

    private void PlayBuffEffect(BufferDataViewObjectItem buff)
    {
        if (buff.bufferClient.Resource is not { Length: > 0 } effect || ObjectManager.mRole is not { } role)
            return;
        // Ends a running copy first, so a restarted buff, or a second one with the same effect,
        // doesn't stack it.
        RemoveEffect(effect);
        // The second effect depends on the name of the first, since that is the one IsShown can
        // find in a buff's row.
        if (effect == s_pairedEffects.First)
            role.PlayWhile(s_pairedEffects.Second, () => IsShown(effect));
        // The move effect starts hidden if the role is idle; SetMoveEffectState can switch it
        // afterwards.
        role.PlayWhile(effect, () => IsShown(effect),
            effect == MoveEffect ? node => node.Active = !role.IsPlayingAnimTag(ActionName.ANIMTAG_IDLE) : null);
    }

    private bool IsShown(string effect) => buffDataViewObjectItems.Values.Any(buff => buff.bufferClient.Resource == effect);

    private static void RemoveEffect(string effect)
    {
        if (effect == s_pairedEffects.First)
            EffectControl.RemoveEffectGo(ObjectManager.mRole, s_pairedEffects.Second, true);
        if (effect != "")
            EffectControl.RemoveEffectGo(ObjectManager.mRole, effect, true);
    }

    private void Clear()
    {
        // Needs the entries to know which effects to remove, so it runs before they are cleared.
        RemoveEffects();
        buffDataViewObjectItems.Clear();
    }
}

/// <summary>A buff of the player's role.</summary>
public sealed class BufferDataViewObjectItem
{
    public string bufferID = "";
    public int objIndex;

    /// <summary>In milliseconds.</summary>
    public int miLifeTime;

    /// <summary>When it began, in the milliseconds of <see cref="UtilTools.ServerNowTicks"/>.</summary>
    public long mlAddTime;

    public required BufferClinet bufferClient;
    public int buffLevel;

    /// <summary>The seconds left; below 0 after its end.</summary>
    public float remianTime => (mlAddTime + miLifeTime - UtilTools.ServerNowTicks()) / 1000f;
}
