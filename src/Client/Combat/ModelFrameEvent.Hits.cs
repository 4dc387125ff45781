using Orrin.Client.Messages;
using Orrin.Engine.Animation;

namespace Orrin.Client.Combat;

// The moments at which blows land. Blows of the player's role look for their targets here. For other attackers, the hits that the server
// has reported are shown.
public sealed partial class ModelFrameEvent
{
    private const int BeforeFirstHit = -1;

    /// <summary>The number of each skill's last blow, from 0.</summary>
    private readonly Dictionary<string, int> _hitIndexDict = [];

    /// <summary>Reported hits that wait for their blow.</summary>
    private readonly List<(int Blow, AttackedData Hit)> _held = [];

    private int _currentHitIndex = BeforeFirstHit;

    /// <summary>The area of the last blow.</summary>
    public SkillRangeInfo? CurSkillRangeInfo { get; private set; }

    /// <summary>The number of the current skill's last blow.</summary>
    public int CurrentHitIndex =>
        _bMyRole && _curSkillInfo is { deliverMethod: DeliveryMethod.Projectile } ? SkillProjectile.hitIndex : _currentHitIndex;

    /// <summary>Called when a blow lands. The event names the skill's effect and its step.</summary>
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

    /// <summary>Called when a blow of the caster's companion or mark lands.</summary>
    public void OnSubordinateSkillHit(ClipEvent news)
    {
        if (_cObj is not { } caster || !HasUnit || FindSubordinate(news) is not ({ } skill, var step))
            return;
        _currentHitIndex++;
        SkillProcessControl.OnSkillHit(caster, _targetObj, step, 0, PlayEffectContorl.GetEffectInfo(skill.Effect), _dest);
        if (!_bMyRole)
            ShowHeldHits(0);
    }

    /// <summary>Shows a hit when its blow lands, or now if the attacker isn't striking.</summary>
    public void PushHitSkillRangeInfo(int index, AttackedData data)
    {
        if (_bMyRole || _cObj is not { IsPlaySkill: true } || _curSkillInfo is { deliverMethod: DeliveryMethod.Projectile })
            Show(data);
        else
            _held.Add((index, data));
    }

    /// <summary>Shows all hits that wait for this blow or an earlier one.</summary>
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

    /// <summary>Shows all waiting hits, because their blows won't come any more.</summary>
    private void ShowHeldHits() => ShowHeldHits(int.MaxValue);

    private void Show(AttackedData hit)
    {
        SkillProcessControl.PlayDamageAction(ObjectManager.FindObject(hit.targetObjId),
            ObjectManager.FindObject(hit.objectId), CurSkillRangeInfo);
        MessageHandler.PlayEffect(hit.objectId, hit.targetObjId, hit.hurt, hit.type);
    }

    /// <summary>The skill of the caster's companion that belongs to his own, and the step that the event means.</summary>
    private (SkillInfo Skill, int Step)? FindSubordinate(ClipEvent news) =>
        _curSkillInfo != null && TemplateManager.GetTemplateData<SubordinateSkillData>()?.Find(_curSkillInfo.ID) is { } row
            && SkillControl.GetSkillInfo(row.SkillId) is { } skill
            ? (skill, row.GetIndex(news.Method))
            : null;
}
