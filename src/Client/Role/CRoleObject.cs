using Orrin.Client.Objects;
using Orrin.Engine.Sound;

namespace Orrin.Client.Role;

/// <summary>
/// The player's own role, for one stay in one scene: the next scene gets a new one. What must outlive a scene is static.
/// Features keep their own state and handlers here, each in a file of its folder.
/// </summary>
public partial class CRoleObject : CGameObject
{
    public const string HP_SKILL_ID = "10000";
    public const string QingGongID = "10201";
    public const int SHORTCUT_COUNT = 9;
    public const float FINDDISTANCE = 4;

    /// <summary>The job whose settings hold for those who steer a vehicle.</summary>
    public const int CarrierJob = 99;

    public static string CampSkill = "10005";

    /// <summary>The role goes where its team's leader goes.</summary>
    public static bool followState;

    /// <summary>Runs when a role has become ready.</summary>
    public static OnRoleReadyDelegate? OnRoleReadyCallBack;

    public delegate void OnRoleReadyDelegate(params object?[] args);

    /// <summary>The ear through which the player hears the scene; null before the role is ready.</summary>
    public AudioListener? al;

    /// <summary>Whom the role hates most, by identity; empty for nobody.</summary>
    public string mCurHateTarget = "";

    /// <summary>Better equipment and the like may offer itself.</summary>
    public bool mbShowaFastUse;

    /// <summary>The role gets on its mount when it enters a scene.</summary>
    public bool needMount = true;

    /// <summary>The hour at which the server's day begins.</summary>
    public int server_fresh_time = 5;

    public bool ShowHelpTip = true;
}
