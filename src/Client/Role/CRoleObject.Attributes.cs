/*
 * Copies the role's attributes from its properties into mRoleInfo and shows the player how far
 * each one moved. Most handlers go through UpdateAttribute, which saves the old value, reads the
 * new one and passes both to ShowAttributeChange. Maximum health, power and minimum attack are
 * read directly, because they need other types, another message or none. An old value of 0 counts
 * as not yet known, so the first fill stays silent.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Presentation;

namespace Orrin.Client.Role;

/// <summary>The role's attributes. Only changes of its power are announced to the player.</summary>
public partial class CRoleObject
{
    private const int PowerSound = 125;

    public readonly RoleInfo mRoleInfo = new();

    /// <summary>The highest power that the role ever had. <see cref="power"/> is the current one.</summary>
    public int maxPower;
    public int power;
    public int lastPower;

    // The values before the last change.
    public int lastStr;
    public int lastAgl;
    public int lastSta;

    /// <summary>The maximum health before its last change.</summary>
    public long lastHP;

    public int gaintDecHurtRate;

    protected override void OnPropMaxHPChange(string propName)
    {
        // Taken before the base handler runs, so that it holds mMaxHP as it stood until then. The
        // message below compares mRoleInfo.maxHP instead.
        lastHP = mMaxHP;
        base.OnPropMaxHPChange(propName);
        long oldValue = mRoleInfo.maxHP;
        Read(ObjPropDefine.PropMaxHP, ref mRoleInfo.maxHP);
        ShowAttributeChange("CharacterPanel_Hp", oldValue, mRoleInfo.maxHP);
    }

    private static void ShowAttributeChange(string name, long oldValue, long value)
    {
        // Going from 100 to 130 shows 30 and from 130 to 100 shows -30; from 0 to 130 shows
        // nothing.
        if (oldValue != 0 && oldValue != value)
            SystemText.ShowBattleProp(TextManager.GetString(name), value - oldValue);
    }

    private void OnBattleAbiliChanged()
    {
        lastPower = mRoleInfo.power;
        Read(ObjPropDefine.PropBattleAbility, ref mRoleInfo.power);
        power = mRoleInfo.power;
        // Unlike the other attributes, power has a sound, and its message gets both values instead
        // of the difference.
        if (lastPower != 0 && lastPower != power)
        {
            SoundControl.PlayUIAudio(PowerSound);
            SystemText.ShowBattleAbility(lastPower, power);
        }
    }

    private void OnSTRChanged()
    {
        lastStr = UpdateAttribute(ObjPropDefine.PropStr, "CharacterPanel_SNH", ref mRoleInfo.STR);
    }

    private void OnAGLChanged()
    {
        lastAgl = UpdateAttribute(ObjPropDefine.PropDex, "CharacterPanel_Agile", ref mRoleInfo.AGL);
    }

    private void OnSTAChanged()
    {
        lastSta = UpdateAttribute(ObjPropDefine.PropSta, "CharacterPanel_PNY", ref mRoleInfo.STA);
    }

    private void OnATKChanged()
    {
        // Minimum attack changes silently; only the maximum is announced, so one change of attack
        // gives at most one message.
        Read(ObjPropDefine.PropMinAttack, ref mRoleInfo.minATK);
        UpdateAttribute(ObjPropDefine.PropMaxAttack, "CharacterPanel_ATK", ref mRoleInfo.maxATK);
    }

    private void OnDEFChanged()
    {
        UpdateAttribute(ObjPropDefine.PropDefend, "CharacterPanel_DEF", ref mRoleInfo.DEF);
    }

    private void OnHitChanged()
    {
        UpdateAttribute(ObjPropDefine.PropHit, "CharacterPanel_HIT", ref mRoleInfo.HIT);
    }

    private void OnDODGEChanged()
    {
        UpdateAttribute(ObjPropDefine.PropMiss, "CharacterPanel_Dodge", ref mRoleInfo.DODGE);
    }

    private void OnCritChanged()
    {
        UpdateAttribute(ObjPropDefine.PropCrit, "CharacterPanel_Crit", ref mRoleInfo.CRIT);
    }

    private void OnCRITRChanged()
    {
        UpdateAttribute(ObjPropDefine.PropToug, "CharacterPanel_Tenacity", ref mRoleInfo.CRITR);
    }

    private void OnGaintDecHurtRateChanged()
    {
        // Kept in a field of the role, outside mRoleInfo, and never announced here.
        Read(ObjPropDefine.PropGaintDecHurtRate, ref gaintDecHurtRate);
    }

    /// <summary>Reads an attribute, and returns its previous value.</summary>
    private int UpdateAttribute(string property, string name, ref int value)
    {
        // Must be copied first, since Read writes through the same reference.
        int oldValue = value;
        Read(property, ref value);
        ShowAttributeChange(name, oldValue, value);
        return oldValue;
    }
}
