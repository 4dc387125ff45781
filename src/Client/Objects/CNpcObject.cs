using Orrin.Data.Tables;

namespace Orrin.Client.Objects;

/// <summary>Everybody and everything that no player steers: monsters, townsfolk, pets, carts, flags, traps.</summary>
public partial class CNpcObject : CGameObject
{
    /// <summary>The nation of those who belong to none.</summary>
    public const int NPC_HASNOT_NATION = 99;

    /// <summary>Its row in the tables; null when there is none, and after its removal with all others.</summary>
    public NpcClientTpl? mNpcInfo;

    /// <summary>What it does, a name of ObjPropDefine.</summary>
    public string mstrScript = "";

    /// <summary>The identity of its master.</summary>
    public string mstrMaster = "";
    public string mstrSkillName = "";

    /// <summary>1 while it is being born.</summary>
    public int miBornState;
    public int miMapGridID;
    public int beWorshipNum;
    public EmWorshipType worshipType = EmWorshipType.EM_WORSHIP_TYPE_ARENA;

    /// <summary>What work it does.</summary>
    public int workState;

    /// <summary>Blows throw it this fast.</summary>
    public float mBeReachSpeed;

    /// <summary>The scene shows it.</summary>
    public bool mbCanActive;

    /// <summary>Plays effects with its model; an empty name ends all.</summary>
    public void AttachBattleEff(string effId) => Unbuilt.Here();

    /// <summary>Its flag's model is there: makes it known to the role.</summary>
    public void AddMultiNpcObjs() => Unbuilt.Here();

    /// <summary>Colours the flag of a server.</summary>
    public void ChangeColorObj(int serverID) => Unbuilt.Here();

    /// <summary>Marks what a task wants to be gathered, and ends that.</summary>
    public void SetCollectEff() => Unbuilt.Here();

    public void OnCollectOver(bool hideModel) => Unbuilt.Here();

    /// <summary>How merry the guild's feast is.</summary>
    public void SetDrinkNpcState(string uid, int curLevel) => Unbuilt.Here();

    /// <summary>Shows a blow from which the player learns to dodge.</summary>
    public void PlayBossWarningSkill(string skill) => Unbuilt.Here();
}
