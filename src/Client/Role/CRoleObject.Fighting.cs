using Orrin.Client.Combat;
using Orrin.Client.Features;
using Orrin.Client.MainView;
using Orrin.Client.Presentation;
using Orrin.Framework.Values;

namespace Orrin.Client.Role;

/// <summary>Whom the role fights, and how it stands in a fight.</summary>
public partial class CRoleObject
{
    /// <summary>Above 0 while the role fights.</summary>
    public int fightState;

    /// <summary>Fired with true when a fight begins, with false when it ends.</summary>
    public readonly Listeners<bool> onFightStateChange = new();

    /// <summary>Every target in reach may be chosen.</summary>
    public bool mbCantAttackNpc = true;

    /// <summary>Whom the role selected last, by identity; empty for nobody.</summary>
    public string mstrSelectIdent = "";

    private int _lastCamp;

    /// <summary>The handler of "FightState", which the model also calls when it comes to rest.</summary>
    public void OnPropFightStateChange(string propName = "")
    {
        Read(ObjPropDefine.PropFightState, ref fightState);
        bool isFighting = fightState != 0;
        onFightStateChange.Raise(isFighting);
        SoundControl.FollowFight(isFighting);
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
            // Whoever has raised it, there is nothing left to ask.
            UIManager.HidePanel<DeadPromptPanel>();
            return;
        }

        DeadEffect.Open();
        if (mVisualTrans != null)
            SoundControl.PlayObjectAudio(mVisualTrans, CPlayerObject.GetDieStr(mstrModel), bCGAudio: false);
        BreakOff(Interruption.Death);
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
        ObjectID last = IdOf(ObjPropDefine.PropLastObject);
        mstrSelectIdent = last == ObjectID.zero ? "" : last.ToString();
        CustomSelection.SetSelection(mstrSelectIdent);
    }

    private void OnPropCantAttackNpcChange() => mbCantAttackNpc = IntOf(ObjPropDefine.PropCantAttackNpc, 0) == 0;
}
