using Orrin.Client.Combat;
using Orrin.Client.Features;
using Orrin.Client.MainView;
using Orrin.Client.Presentation;
using Orrin.Framework.Values;

namespace Orrin.Client.Role;

/// <summary>The role's target, its state in fights, and its death.</summary>
public partial class CRoleObject
{
    /// <summary>Not 0 while the role is fighting.</summary>
    public int fightState;

    /// <summary>Raised with whether the role is fighting, sometimes without a change.</summary>
    public readonly Listeners<bool> onFightStateChange = new();

    /// <summary>If false, the search for targets only finds NPCs with the script "BattleNpc". Auto combat's search ignores this.</summary>
    public bool mbCantAttackNpc = true;

    /// <summary>The id of the target that the server has set; empty for none.</summary>
    public string mstrSelectIdent = "";

    private int _lastCamp;

    /// <summary>Handles changes of the property "FightState". The model also calls this when its idle animation starts.</summary>
    public void OnPropFightStateChange(string propName = "")
    {
        Read(ObjPropDefine.PropFightState, ref fightState);
        bool isFighting = fightState != 0;
        onFightStateChange.Raise(isFighting);
        SoundControl.SetFightMusic(isFighting);
        LockQinggong(QinggongLockType.FightStateLock, isFighting);
        if (isFighting)
        {
            UIManager.GetPanelScript<PlayerMainPanel>()?.ShowInteractivePanel(false);
            AnimatorStateChange((int)IdleType.BattleIdle, (int)RunType.BattleRun);
            return;
        }

        if (mFBX != null)
            frameEvt.OrNull()?.RebackToIdleState();
        if (mDynamicUnit is { } unit && unit.findPathDis > unit.maxAutoMoveDis)
            Get<Mounts>().UpMount();
    }

    protected override void OnPropDeadChange(string propName)
    {
        base.OnPropDeadChange(propName);
        if (!Dead)
        {
            mDynamicUnit?.AsMainUint();
            DeadEffect.Closed();
            // The role is alive again, so the window that asks how to revive isn't needed any more.
            UIManager.HidePanel<DeadPromptPanel>();
            return;
        }

        DeadEffect.Open();
        if (mVisualTrans != null)
            SoundControl.PlayObjectAudio(mVisualTrans, CPlayerObject.GetDieStr(mstrModel), bCGAudio: false);
        StopActions(StopReason.Death);
    }

    protected override void OnPropCampChange(string propName)
    {
        Read(ObjPropDefine.PropCamp, ref mCamp);
        if (mCamp == _lastCamp)
            return;
        _lastCamp = mCamp;
        RefreshPlate();
        ObjectManager.RefreshName();
    }

    private void OnPropLastObjectChange()
    {
        ObjectID target = IdOf(ObjPropDefine.PropLastObject);
        mstrSelectIdent = target == ObjectID.zero ? "" : target.ToString();
        CustomSelection.SetSelection(mstrSelectIdent);
    }

    private void OnPropCantAttackNpcChange() => mbCantAttackNpc = IntOf(ObjPropDefine.PropCantAttackNpc, 0) == 0;
}
