using Orrin.Client.Messages;
using Orrin.Engine.Animation;

namespace Orrin.Client.Combat;

// The events at which skills hit. For the player's role and for rams, they find the targets. For other attackers, they show the hits that
// the server has reported.
public sealed partial class ModelFrameEvent
{
    private const int BeforeFirstHit = -1;

    /// <summary>The index of each skill's latest hit, from 0.</summary>
    private readonly Dictionary<string, int> _lastHitIndexes = [];

    /// <summary>Reported hits that wait for their animation event.</summary>
    private readonly List<(int Index, AttackedData Hit)> _pendingHits = [];

    private int _currentHitIndex = BeforeFirstHit;

    /// <summary>The area of the last hit or projectile.</summary>
    public SkillRangeInfo? CurSkillRangeInfo { get; private set; }

    /// <summary>The index of the current skill's latest hit.</summary>
    public int CurrentHitIndex =>
        _isOwnRole && _skill is { deliverMethod: DeliveryMethod.Projectile } ? SkillProjectile.hitIndex : _currentHitIndex;

    /// <summary>Called when a skill hits. The event's number is the step of the skill's effect.</summary>
    public void OnSkillHit(ClipEvent clipEvent)
    {
        if (_owner is not { } caster || !HasUnit || GetEffectInfo(clipEvent) is not { } info)
            return;
        if (GetEffectVO(clipEvent) is not { } step)
        {
            MissingSkill.Log(info.ID, $"has no step {clipEvent.Int}, which its action calls");
            return;
        }

        string skill = info.skillId;
        int hitIndex = _lastHitIndexes[skill] = _currentHitIndex = _lastHitIndexes.GetValueOrDefault(skill, BeforeFirstHit) + 1;
        CurSkillRangeInfo = step.skillRange;
        if (_isOwnRole)
            SkillProcessControl.OnSkillHit(caster, _target, SkillControl.GetSkillInfo(skill), hitIndex, _destination, info, clipEvent.Int);
        else
            ShowPendingHits(hitIndex);
    }

    /// <summary>Called when a partner's skill hits.</summary>
    public void OnSubordinateSkillHit(ClipEvent clipEvent)
    {
        if (_owner is not { } caster || !HasUnit || FindSubordinate(clipEvent) is not ({ } skill, var step))
            return;
        _currentHitIndex++;
        SkillProcessControl.OnSkillHit(caster, _target, step, 0, PlayEffectContorl.GetEffectInfo(skill.Effect), _destination);
        if (!_isOwnRole)
            ShowPendingHits(0);
    }

    /// <summary>Shows a hit at its animation event, or now if there is no event to wait for.</summary>
    public void PushHitSkillRangeInfo(int index, AttackedData data)
    {
        if (_isOwnRole || _owner is not { IsPlaySkill: true } || _skill is { deliverMethod: DeliveryMethod.Projectile })
            Show(data);
        else
            _pendingHits.Add((index, data));
    }

    /// <summary>Shows all pending hits up to this index.</summary>
    private void ShowPendingHits(int hitIndex)
    {
        while (FindPendingHit(hitIndex) is >= 0 and var index)
        {
            var hit = _pendingHits[index].Hit;
            _pendingHits.RemoveAt(index);
            Show(hit);
        }
    }

    private int FindPendingHit(int hitIndex)
    {
        for (int i = 0; i < _pendingHits.Count; i++)
            if (_pendingHits[i].Index <= hitIndex)
                return i;
        return -1;
    }

    /// <summary>Shows all pending hits, because their animation events won't come any more.</summary>
    private void ShowPendingHits() => ShowPendingHits(int.MaxValue);

    private void Show(AttackedData hit)
    {
        SkillProcessControl.PlayDamageAction(ObjectManager.FindObject(hit.targetObjId),
            ObjectManager.FindObject(hit.objectId), CurSkillRangeInfo);
        MessageHandler.PlayEffect(hit.objectId, hit.targetObjId, hit.hurt, hit.type);
    }

    /// <summary>The current skill if it is a partner's, and the step that the event means. Null for other skills.</summary>
    private (SkillInfo Skill, int Step)? FindSubordinate(ClipEvent clipEvent) =>
        _skill != null && TemplateManager.GetTemplateData<SubordinateSkillData>()?.Find(_skill.ID) is { } row
            && SkillControl.GetSkillInfo(row.SkillId) is { } skill
            ? (skill, row.GetIndex(clipEvent.Method))
            : null;
}
