using Orrin.Client.Features.Character;
using Orrin.Client.Presentation;

namespace Orrin.Client.Role;

/// <summary>The role's attributes. Changes are shown to the player, but not the first values.</summary>
public partial class CRoleObject
{
    private const int PowerSound = 125;

    /// <summary>The attributes as windows show them.</summary>
    public readonly RoleInfo mRoleInfo = new();

    /// <summary>The highest battle power that the role ever had. <see cref="power"/> is the current one.</summary>
    public int maxPower;
    public int power;
    public int lastPower;

    // The values before the last change.
    public int lastStr;
    public int lastAgl;
    public int lastSta;
    public long lastHP;

    public int gaintDecHurtRate;

    protected override void OnPropMaxHPChange(string propName)
    {
        lastHP = mMaxHP;
        base.OnPropMaxHPChange(propName);
        long old = mRoleInfo.maxHP;
        Read(ObjPropDefine.PropMaxHP, ref mRoleInfo.maxHP);
        Announce("CharacterPanel_Hp", old, mRoleInfo.maxHP);
    }

    private static void Announce(string name, long old, long value)
    {
        if (old != 0 && old != value)
            SystemText.ShowBattleProp(TextManager.GetString(name), value - old);
    }

    private void OnBattleAbiliChanged()
    {
        lastPower = mRoleInfo.power;
        Read(ObjPropDefine.PropBattleAbility, ref mRoleInfo.power);
        power = mRoleInfo.power;
        if (lastPower != 0 && lastPower != power)
        {
            SoundControl.PlayUIAudio(PowerSound);
            SystemText.ShowBattleAbility(lastPower, power);
        }
    }

    private void OnSTRChanged()
    {
        lastStr = Update(ObjPropDefine.PropStr, "CharacterPanel_SNH", ref mRoleInfo.STR);
    }

    private void OnAGLChanged()
    {
        lastAgl = Update(ObjPropDefine.PropDex, "CharacterPanel_Agile", ref mRoleInfo.AGL);
    }

    private void OnSTAChanged()
    {
        lastSta = Update(ObjPropDefine.PropSta, "CharacterPanel_PNY", ref mRoleInfo.STA);
    }

    private void OnATKChanged()
    {
        Read(ObjPropDefine.PropMinAttack, ref mRoleInfo.minATK);
        Update(ObjPropDefine.PropMaxAttack, "CharacterPanel_ATK", ref mRoleInfo.maxATK);
    }

    private void OnDEFChanged()
    {
        Update(ObjPropDefine.PropDefend, "CharacterPanel_DEF", ref mRoleInfo.DEF);
    }

    private void OnHitChanged()
    {
        Update(ObjPropDefine.PropHit, "CharacterPanel_HIT", ref mRoleInfo.HIT);
    }

    private void OnDODGEChanged()
    {
        Update(ObjPropDefine.PropMiss, "CharacterPanel_Dodge", ref mRoleInfo.DODGE);
    }

    private void OnCritChanged()
    {
        Update(ObjPropDefine.PropCrit, "CharacterPanel_Crit", ref mRoleInfo.CRIT);
    }

    private void OnCRITRChanged()
    {
        Update(ObjPropDefine.PropToug, "CharacterPanel_Tenacity", ref mRoleInfo.CRITR);
    }

    private void OnGaintDecHurtRateChanged()
    {
        Read(ObjPropDefine.PropGaintDecHurtRate, ref gaintDecHurtRate);
    }

    /// <summary>Reads an attribute, shows its change, and returns the value before.</summary>
    private int Update(string property, string name, ref int value)
    {
        int old = value;
        Read(property, ref value);
        Announce(name, old, value);
        return old;
    }
}
