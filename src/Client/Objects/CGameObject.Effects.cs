/*
 * Shows and removes the effects on an object: buffs, soul effects, the award effect, the war glow
 * and the mark of a quest target. Loading ends in a callback, by which time the wish or the model
 * may have changed. The methods therefore note in fields what is wanted before they load, and the
 * callbacks compare against the current state and discard what no longer fits. PlayPendingEffects
 * must run once a model is there, and RemoveModelEffects before that model is given back.
 */
using System.Numerics;
using Orrin.Client.Presentation;
using Orrin.Client.Resources;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Orrin.Client.Units;

namespace Orrin.Client.Objects;

/// <summary>The effects that an object shows.</summary>
public partial class CGameObject
{
    private const string TaskGuidePrefab = "Prefabs/Effect/NPC/E6000601_03";
    private const string AwardStartEffect = "EModel_QC01";
    private const string AwardEffect = "EModel_QC02";
    /// <summary>
    /// This buff's effect starts hidden if the object is idle when it has loaded; see ShowBuff.
    /// </summary>
    private const string BuffHiddenWhenIdle = "Buff_Move_005";

    /// <summary>The second effect is removed together with the first.</summary>
    private static readonly (string First, string Second) s_doubleBuff = ("EBuff_Buff01_1", "EBuff_Buff01_2");

    /// <summary>
    /// Holds at most one soul effect per slot, so that a new one can replace the old.
    /// </summary>
    private readonly Dictionary<AttachmentPoint.Slot, Node> _enchantEffDic = [];

    /// <summary>
    /// The buff that is shown or still loading; empty for none.
    /// </summary>
    private string _curBuffDisplayID = "";
    private string _curTempBuffDisplayID = "";
    /// <summary>
    /// The number of the glow that is wanted. It is set before loading, so it can be positive while
    /// _warEffectNode is still null.
    /// </summary>
    private int _warEffect;
    private Node? _warEffectNode;
    /// <summary>
    /// Whether a mark is wanted. It outlives the model, so the mark can be placed again on the next
    /// one.
    /// </summary>
    private bool _bLoadTaskGuideEffect;
    private Node? _taskGuideObject;
    private bool _awardEffectPending;

    public void PlaySoulClothEffect()
    {
        // One property feeds both shoulders, and each slot keeps its own effect.
        PlaySoulEffect(ObjPropDefine.PropSoulCloth, AttachmentPoint.Slot.LeftShoulders);
        PlaySoulEffect(ObjPropDefine.PropSoulCloth, AttachmentPoint.Slot.RightShoulders);
    }

    public void PlaySoulWeaponEffect() => PlaySoulEffect(ObjPropDefine.PropSoulWeapon, AttachmentPoint.Slot.None);

    public void ClearSoulEffect()
    {
        foreach (var effect in _enchantEffDic.Values)
            EffectControl.DestroyEffect(effect);
        _enchantEffDic.Clear();
    }

    /// <summary>Shows the effect of the buff that the server has chosen to display.</summary>
    public void SetBuffID()
    {
        // Also leaves when there is no data object, since the comparison with true covers null.
        if (mDataObject?.QueryPropString(ObjPropDefine.PropBuffDisplayID, out string id) != true)
            return;
        if (TemplateManager.GetTemplateData<BufferClientData>()?.IsBuffDecHP(id) == true)
        {
            // Such a buff plays on every report and isn't remembered, so the displayed buff stays
            // beside it.
            Play(id);
            return;
        }
        if (id == _curBuffDisplayID)
            return;
        // Must precede the assignments, because it finds the old effects by these fields and then
        // empties them.
        RemoveBuffEffect();
        // Set before loading starts, because ShowBuff accepts only the effect whose id is still
        // current.
        _curBuffDisplayID = id;
        // The second name is noted here for removal only. For "EBuff_Buff01_1" it is
        // "EBuff_Buff01_2", for other ids it is empty.
        _curTempBuffDisplayID = id == s_doubleBuff.First ? s_doubleBuff.Second : "";
        EffectControl.PlayEffect(id, this, -1, 1, 0, effect => ShowBuff(id, effect));
    }

    /// <summary>Shows the glow of a lantern's blessing in the great fight, or hides it.</summary>
    public void CheckGVG_SkillEffect(bool result)
    {
        // A false argument or a missing visual node counts as 0, which removes the glow.
        int effect = result && mVisualTrans != null ? IntOf(ObjPropDefine.PropGVGSkillEffect, 0) : 0;
        if (effect == _warEffect)
            return;
        // Resets _warEffect to 0, so the new number must be stored after it. Going from 2 to 3
        // removes glow 2 and loads "GVG_SkillEffect3"; if 2 arrives late, PlaceWarEffect rejects
        // it.
        RemoveGVG_SkillEffectObject();
        if (effect <= 0)
            return;
        _warEffect = effect;
        EffectControl.LoadEffectAsset("GVG_SkillEffect" + effect,
            args => PlaceWarEffect(effect, args[0] as Node, args[1] as EffectInfo), ignore: true);
    }

    /// <summary>Shows the effect for an increased award.</summary>
    public void CheckQCEffect()
    {
        if (mDataObject?.QueryPropFloat(ObjPropDefine.PropInccReward, out float more) != true)
            return;
        // Without a model the award is only noted, and PlayPendingEffects calls this method again.
        _awardEffectPending = more > 0 && mFBX == null;
        if (more <= 0)
        {
            EffectControl.RemoveEffectGo(this, AwardEffect, destroy: true);
        }
        else if (mFBX != null && EffectControl.GetEffectObjByEffectName(this, AwardEffect) == null)
        {
            Play(AwardStartEffect);
            // The award is queried again after loading, because it may have ended in the meantime.
            PlayWhile(AwardEffect,
                () => mFBX != null && mDataObject?.QueryPropFloat(ObjPropDefine.PropInccReward, out float still) == true && still > 0);
        }
    }

    /// <summary>Marks it as the target of a quest.</summary>
    public void SetTaskGuideEffect()
    {
        // Set even if there is no model yet, so that PlayPendingEffects can make up for it.
        _bLoadTaskGuideEffect = true;
        if (mFBX == null || _taskGuideObject != null)
            return;
        ResourceManagerEx.LoadRes(TaskGuidePrefab, args =>
        {
            // All conditions are checked again: the object may have died, lost its model or
            // received a mark from an earlier request.
            if (!_bLoadTaskGuideEffect || mFBX == null || _taskGuideObject != null || CacheObjects.Instantiate(args[0]) is not { } mark)
                return;
            _taskGuideObject = mark;
            mark.AttachTo(mFBX);
        }, LoadedWeight.Low, TYPERES.ETE_PREFAB);
    }

    public void ClearMarkEffect()
    {
        markEffectList.ForEach(EffectControl.DestroyEffect);
        markEffectList.Clear();
    }

    /// <summary>Removes the timed effects from its model.</summary>
    public void DeleteModelEffect()
    {
        if (mFBX == null)
            return;
        // The effects are gathered first and destroyed afterwards, so the node tree doesn't change
        // during the search.
        var timed = new List<DestroyForTime>();
        mFBX.GetComponentsBelow(timed);
        timed.ForEach(effect => effect.DestroyEffect());
    }

    /// <summary>Interrupts its skill and the flash of a hit.</summary>
    public void BreakEffect()
    {
        frameEvt?.BreakCurrentSkill();
        mVisualTrans.OrNull()?.GetComponentBelow<ObjectFlash>().OrNull()?.ResetShineEff();
    }

    /// <summary>Whether an awake soul in its equipment changes this attack effect.</summary>
    public bool GetIsEnchantEff(string effId) =>
        TemplateManager.GetTemplateData<SoulPosCfgData>()?.GetSoulSkillId(effId) is { } skill and not 0
        && (soulAddEffect >> skill % 10 & 1) == 1;

    protected void Play(string effect) => EffectControl.PlayEffect(effect, this, -1, 1, 0, null);

    /// <summary>Plays an effect, if a condition still holds when it has been loaded. It never plays twice at once.</summary>
    internal void PlayWhile(string effect, Func<bool> condition, Action<Node>? shown = null) =>
        EffectControl.PlayEffect(effect, this, -1, 1, 0, playing =>
        {
            // If two requests overlap, only the effect registered under this name survives and the
            // other destroys itself.
            if (!condition() || EffectControl.GetEffectObjByEffectName(this, effect) != playing)
                EffectControl.DestroyEffect(playing);
            else
                shown?.Invoke(playing);
        });

    protected void RemoveGVG_SkillEffectObject()
    {
        EffectControl.DestroyEffect(_warEffectNode);
        _warEffectNode = null;
        // With 0 here, a glow that is still loading is rejected, since loads start only for
        // positive numbers.
        _warEffect = 0;
    }

    /// <summary>
    /// Settles the fate of a loaded buff effect: it is kept only if its id is still wanted and it
    /// is the registered one.
    /// </summary>
    private void ShowBuff(string id, Node effect)
    {
        // Another buff was set while the effect was loading, or the same one twice.
        if (id != _curBuffDisplayID || EffectControl.GetEffectObjByEffectName(this, id) != effect)
            EffectControl.DestroyEffect(effect, this);
        else
            effect.Active = id != BuffHiddenWhenIdle || !IsPlayingAnimTag(ActionName.ANIMTAG_IDLE);
    }

    private void RemoveBuffEffect()
    {
        EffectControl.RemoveEffectGo(this, _curBuffDisplayID, destroy: true);
        EffectControl.RemoveEffectGo(this, _curTempBuffDisplayID, destroy: true);
        // Emptying the ids makes ShowBuff discard an effect still loading, and lets SetBuffID
        // start the same buff again.
        _curBuffDisplayID = _curTempBuffDisplayID = "";
    }

    /// <summary>
    /// Leaves _bLoadTaskGuideEffect alone, so the wish for a mark survives a change of model.
    /// </summary>
    private void RemoveTaskGuide()
    {
        CacheObjects.DestoryObject(_taskGuideObject);
        _taskGuideObject = null;
    }

    private void PlaySoulEffect(string property, AttachmentPoint.Slot slot)
    {
        if (mFBX == null)
            return;
        // Done before the new text is examined, so that an emptied property also takes the old
        // effect away.
        if (_enchantEffDic.Remove(slot, out var last))
            EffectControl.DestroyEffect(last);
        string effect = TextOf(property);
        if (effect.Length == 0)
            return;
        // Remembered so that the callback can tell whether the model was replaced during loading.
        var model = mFBX;
        EffectControl.PlayAttachPointEffect(effect, model, slot, playing =>
        {
            if (mFBX != model || !mbCanAssemble || TextOf(property) != effect)
            {
                EffectControl.DestroyEffect(playing);
                return;
            }
            // Two loads for one slot may both finish. The earlier effect must go, because Add
            // throws on a key that exists.
            if (_enchantEffDic.Remove(slot, out var former))
                EffectControl.DestroyEffect(former);
            _enchantEffDic.Add(slot, playing);
            if (this is CRoleObject)
                playing.SetLayerRecursively(GameLayer.Layer_Player);
        });
    }

    private void PlaceWarEffect(int effect, Node? node, EffectInfo? row)
    {
        // Another effect was set while this one was loading, or none.
        if (effect != _warEffect || _warEffectNode != null || mVisualTrans == null || row == null)
        {
            EffectControl.DestroyEffect(node);
            return;
        }
        if (node == null)
            return;
        _warEffectNode = node;
        node.AttachTo(mVisualTrans);
        node.LocalPosition = new Vector3(row.OffsetX, row.OffsetY, row.OffsetZ);
        node.LocalRotation = Angles.FromEuler(new(row.OffsetRX, row.fAngleY, 0));
        // A scale of 0 in the row means the normal size, not an invisible effect.
        node.LocalScale = Vector3.One * (row.fScale == 0 ? 1 : row.fScale);
    }

    /// <summary>Called when the model is there. Plays the effects that need it.</summary>
    protected virtual void PlayPendingEffects()
    {
        if (_awardEffectPending)
            CheckQCEffect();
        // SetBuffID ignores an id that is already current, so the buff has to be forgotten before
        // it can appear on the new model.
        RemoveBuffEffect();
        SetBuffID();
        RemoveTaskGuide();
        if (_bLoadTaskGuideEffect)
            SetTaskGuideEffect();
    }

    /// <summary>Removes the effects from the model before it returns to its pool.</summary>
    protected virtual void RemoveModelEffects()
    {
        // Covers what hangs on the model. The war glow is attached to mVisualTrans and isn't
        // removed here.
        EffectControl.RemoveEffectGo(this, AwardEffect, destroy: true);
        ClearSoulEffect();
        ClearMarkEffect();
        RemoveBuffEffect();
        RemoveTaskGuide();
        DeleteModelEffect();
    }
}
