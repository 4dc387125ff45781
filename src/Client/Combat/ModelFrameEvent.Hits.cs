using Orrin.Client.Messages;
using Orrin.Engine.Animation;

namespace Orrin.Client.Combat;

// The moments at which blows land. The player's own look for their targets; what the server has told of those of others shows then.
public sealed partial class ModelFrameEvent
{
    private const int BeforeFirstHit = -1;

    /// <summary>The last blow of each skill, from 0.</summary>
    private readonly Dictionary<string, int> _hitIndexDict = [];

    /// <summary>What waits for which blow.</summary>
    private readonly List<(int Blow, AttackedData Hit)> _held = [];

    private int _currentHitIndex = BeforeFirstHit;

    /// <summary>Whom the last blow could hit.</summary>
    public SkillRangeInfo? CurSkillRangeInfo { get; private set; }

    /// <summary>The last blow of the present skill.</summary>
    public int CurrentHitIndex =>
        _bMyRole && _curSkillInfo is { deliverMethod: DeliveryMethod.Projectile } ? SkillProjectile.hitIndex : _currentHitIndex;

    /// <summary>A blow reaches its target. The event names what is shown, and its step.</summary>
    public void OnSkillHit(ClipEvent news)
    {
        if (_cObj is not { } caster || !HasUnit || GetEffectInfo(news) is not { } shown)
            return;
        if (GetEffectVO(news) is not { } step)
        {
            MissingSkill.Tell(shown.ID, $"has no step {news.Int}, which its action calls");
            return;
        }

        string skill = shown.skillId;
        int blow = _hitIndexDict[skill] = _currentHitIndex = _hitIndexDict.GetValueOrDefault(skill, BeforeFirstHit) + 1;
        CurSkillRangeInfo = step.skillRange;
        if (_bMyRole)
            SkillProcessControl.OnSkillHit(caster, _targetObj, SkillControl.GetSkillInfo(skill), blow, _dest, shown, news.Int);
        else
            ShowHeldHits(blow);
    }

    /// <summary>The blow of somebody in the caster's following.</summary>
    public void OnSubordinateSkillHit(ClipEvent news)
    {
        if (_cObj is not { } caster || !HasUnit || FindSubordinate(news) is not ({ } skill, var step))
            return;
        _currentHitIndex++;
        SkillProcessControl.OnSkillHit(caster, _targetObj, step, 0, PlayEffectContorl.GetEffectInfo(skill.Effect), _dest);
        if (!_bMyRole)
            ShowHeldHits(0);
    }

    /// <summary>Shows a hit when the blow of that number lands, or now if nobody waits for it.</summary>
    public void PushHitSkillRangeInfo(int index, AttackedData data)
    {
        if (_bMyRole || _cObj is not { IsPlaySkill: true } || _curSkillInfo is { deliverMethod: DeliveryMethod.Projectile })
            Show(data);
        else
            _held.Add((index, data));
    }

    /// <summary>Those that wait for a blow, or for any up to it.</summary>
    private void ShowHeldHits(int blow)
    {
        while (FindHeld(blow) is >= 0 and var place)
        {
            var hit = _held[place].Hit;
            _held.RemoveAt(place);
            Show(hit);
        }
    }

    private int FindHeld(int blow)
    {
        for (int i = 0; i < _held.Count; i++)
            if (_held[i].Blow <= blow)
                return i;
        return -1;
    }

    /// <summary>The blows for which these waited won't come any more.</summary>
    private void ShowHeldHits() => ShowHeldHits(int.MaxValue);

    private void Show(AttackedData hit)
    {
        SkillProcessControl.PlayDamageAction(ObjectManager.FindObject(hit.targetObjId),
            ObjectManager.FindObject(hit.objectId), CurSkillRangeInfo);
        MessageHandler.PlayEffect(hit.objectId, hit.targetObjId, hit.hurt, hit.type);
    }

    /// <summary>The skill in the caster's following that goes with his own, and the step that an event means.</summary>
    private (SkillInfo Skill, int Step)? FindSubordinate(ClipEvent news) =>
        _curSkillInfo != null && TemplateManager.GetTemplateData<SubordinateSkillData>()?.Find(_curSkillInfo.ID) is { } row
            && SkillControl.GetSkillInfo(row.SkillId) is { } skill
            ? (skill, row.GetIndex(news.Method))
            : null;
}
