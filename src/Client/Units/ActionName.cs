/*
 * Gives actions the integer hashes by which animator parameters are addressed, and remembers for
 * many of them the name of a clip to play instead. AnimatorProxy.PlayAnim first asks the state
 * machine for the hash, and falls back to the name from GetClipName if there is no such parameter.
 * Standing and running have numbered variants, which are found by hash and number. Static field
 * initializers fill the tables when the type is first used, so lookups only read them.
 */
using Orrin.Engine.Animation;

namespace Orrin.Client.Units;

/// <summary>
/// The parameters and tags of the models' state machines. If a state machine has no parameter for an action, <see cref="AnimatorProxy"/>
/// plays the clip from <see cref="GetClipName(int)"/>.
/// </summary>
public static class ActionName
{
    /// <summary>
    /// IsPlayingAnimTag in AnimatorProxy compares a tag with that of the animator's current state,
    /// so the text must match the state machines exactly.
    /// </summary>
    public const string ANIMTAG_HURT = "HurtTag";
    public const string ANIMTAG_QINGGONG = "QinggongTag";
    /// <summary>
    /// This tag is an exception: IsPlayingAnimTag answers it from the bool parameter AC_MoveState
    /// and doesn't look at the state's tag.
    /// </summary>
    public const string ANIMTAG_MOVE = "MoveTag";
    public const string ANIMTAG_IDLE = "IdleTag";

    /// <summary>
    /// Numbers start at 0, so 14 kinds are IdleT0 to IdleT13, and asking for number 14 gives an
    /// empty name.
    /// </summary>
    private const int IdleKinds = 14;
    private const int RunKinds = 9;

    /// <summary>
    /// Must stay above the fields that call Clip. Static initializers run in the order of the text,
    /// so further down it would still be null at the first Add, and the type would fail to
    /// initialize.
    /// </summary>
    private static readonly Dictionary<int, string> s_clipNames = [];
    private static readonly string[] s_clipNamesForIdleT = NumberedClips("IdleT", IdleKinds);
    private static readonly string[] s_clipNamesForRunT = NumberedClips("RunT", RunKinds);

    // Standing and moving.
    public static readonly int AC_MoveState = Clip("MoveState");
    /// <summary>
    /// Selects the numbered names in GetClipName, and the slot for standing in AnimatorProxy, where
    /// another hash with a number goes to the slot for running.
    /// </summary>
    public static readonly int AC_IdleT = Clip("IdleT");
    public static readonly int AC_RunT = Clip("RunT");
    /// <summary>
    /// A float parameter without a clip. Gait.Match sets it to the unit's speed divided by the
    /// clip's ground speed: 6 metres per second with a clip made for 4 gives 1.5.
    /// </summary>
    public static readonly int RunSpeed = Animator.Hash("RunSpeed");
    /// <summary>
    /// Hashed directly, so it has no clip name. On a model without this parameter, PlayAnim gets an
    /// empty name and plays nothing.
    /// </summary>
    public static readonly int Idle2 = Animator.Hash("Idle2");
    public static readonly int AC_SWIN = Clip("Swin");
    public static readonly int AC_SWIM = Clip("Swim");
    public static readonly int AC_SWIMING = Clip("Swimming");

    // Attacks and skills.
    public static readonly int AC_Attack1 = Clip("attack1");
    public static readonly int AC_Attack2 = Clip("attack2");
    public static readonly int AC_Attack3 = Clip("attack3");
    public static readonly int AC_Attack4 = Clip("attack4");
    public static readonly int AC_Attack5 = Clip("attack5");
    public static readonly int AC_RushAttack = Clip("RushAttack");
    public static readonly int AC_Skill1 = Clip("skill1");
    public static readonly int AC_Skill2 = Clip("skill2");
    public static readonly int AC_Skill3 = Clip("skill3");
    public static readonly int AC_Skill4 = Clip("skill4");
    public static readonly int AC_MultipleSkill1 = Clip("MultipleSkills");
    public static readonly int AC_MultipleSkill2 = Clip("MultipleSkills2");
    public static readonly int AC_Rush = Clip("Rush");
    public static readonly int AC_Roll = Clip("Roll");
    public static readonly int Throw = Clip("Throw");
    public static readonly int Release = Clip("Release");

    // Being hit, and the end of a fight.
    public static readonly int AC_DAMAGE = Clip("Hurt");
    public static readonly int AC_Down = Clip("Down");
    public static readonly int AC_Hit_Right = Clip("Hit_Right");
    public static readonly int AC_Hit_Left = Clip("Hit_Left");
    public static readonly int AC_Fly = Clip("Fly");
    public static readonly int AC_Float = Clip("Float");
    public static readonly int AC_DIE = Clip("Die");
    public static readonly int AC_REVIVE = Clip("Revive");
    public static readonly int AC_WIN = Clip("Win");
    public static readonly int AC_Defeat = Clip("Defeat");

    // Leaps.
    public static readonly int AC_QINGGONG_FIRSTUP = Clip("Jump1");
    public static readonly int AC_QINGGONG_SECONDUP = Clip("Jump2");
    public static readonly int AC_QINGGONG_THIRDUP = Clip("Jump3");
    public static readonly int AC_QINGGONG_FOURUP = Clip("Jump4");
    public static readonly int AC_QINGGONG_SPE_FIRSTUP = Clip("SpeJump1");
    public static readonly int AC_QINGGONG_SPE_SECONDUP = Clip("SpeJump2");
    public static readonly int AC_QINGGONG_SPE_THIRDUP = Clip("SpeJump3");
    public static readonly int AC_QINGGONG_SPE_FOURUP = Clip("SpeJump4");
    public static readonly int AC_QINGGONG_SPE_FIVEUP = Clip("SpeJump5");
    public static readonly int AC_QINGGONG_HEIGHT = Clip("JumpHeight");
    public static readonly int AC_QINGGONG_FLOWDOWN = Clip("JumpDown");
    public static readonly int AC_QINGGONG_ATTACKDOWN = Clip("AttackDown");
    public static readonly int AC_QINGGOGN_WALLUP = Clip("JumpWall");
    public static readonly int AC_QINGGONG_WALLUPEND = Clip("JumpWallEnd");
    public static readonly int AC_QINGGONG_JUMPATTACK = Clip("JumpAttack");

    // Mounts and riders.
    public static readonly int AC_ReadyRide = Animator.Hash("ReadyRide");
    /// <summary>
    /// Unlike AC_ReadyRide, this and the next one register a clip, so they can also play on a model
    /// that lacks the parameter.
    /// </summary>
    public static readonly int AC_ReadyRide1 = Clip("ReadyRide1");
    public static readonly int AC_ReadyRide2 = Clip("ReadyRide2");
    public static readonly int AC_MOUNT_RUN = Animator.Hash("running");
    public static readonly int AC_MOUNT_FADE_IN = Animator.Hash("fadeIn");
    public static readonly int AC_MOUNT_FADE_OUT = Animator.Hash("fadeOut");

    // Gathering and other actions.
    public static readonly int COLLECTION = Clip("Collection");
    /// <summary>
    /// The parameter and its clip have different names here, so the clip must be given explicitly.
    /// </summary>
    public static readonly int BreakCollection = Clip("BreakCollection", clip: "BreakCollect");
    public static readonly int CompleteCollection = Animator.Hash("CompleteCollection");
    public static readonly int AC_Put = Clip("Put");
    /// <summary>
    /// Also the trigger that starts whatever clip is in the slot for actions. AnimatorProxy resets
    /// it before it sets another action's trigger, so that a leftover request doesn't start the
    /// slot's clip as well.
    /// </summary>
    public static readonly int AC_INTERACTIVE = Clip("Interactive");
    public static readonly int Showstreets = Clip("Showstreets");
    public static readonly int Kneel = Clip("kneel");
    public static readonly int Splashing = Clip("Splashing");
    public static readonly int SlayerShow = Clip("Show_01");
    public static readonly int AC_Action1 = Clip("Animation_01");
    public static readonly int AC_Action2 = Clip("Animation_02");
    public static readonly int AC_Action3 = Clip("Animation_03");
    public static readonly int AC_Action4 = Clip("Animation_04");
    public static readonly int AC_Action5 = Clip("Animation_05");
    public static readonly int AC_Action6 = Clip("Animation_06");
    public static readonly int AC_Action7 = Clip("Animation_07");
    public static readonly int AC_Action8 = Clip("Animation_08");
    public static readonly int AC_Action9 = Clip("Animation_09");
    public static readonly int AC_Action10 = Clip("Animation_10");
    public static readonly int AC_Action11 = Clip("Animation_11");

    /// <summary>The name of an action's clip; empty if it has none.</summary>
    public static string GetClipName(int hash) => s_clipNames.GetValueOrDefault(hash, "");

    /// <summary>The name of a numbered clip for standing (<see cref="AC_IdleT"/>) or running (<see cref="AC_RunT"/>), or nothing.</summary>
    public static string GetClipName(int hash, int value)
    {
        // A hash other than these two gets an empty array, so that the range check below turns it
        // into an empty name.
        string[] clips = hash == AC_IdleT ? s_clipNamesForIdleT : hash == AC_RunT ? s_clipNamesForRunT : [];
        // The casts cover both ends of the range in one comparison: -1 becomes 4294967295, which
        // is beyond any length.
        return (uint)value < (uint)clips.Length ? clips[value] : "";
    }

    /// <summary>
    /// Registers the fallback clip along with the hash; without a second argument, the clip has the
    /// parameter's name.
    /// </summary>
    private static int Clip(string name, string? clip = null)
    {
        int hash = Animator.Hash(name);
        // Add throws if the hash is already there, which would make the whole type unusable. Don't
        // pass the same parameter name to Clip twice.
        s_clipNames.Add(hash, clip ?? name);
        return hash;
    }

    /// <summary>
    /// Builds the names once, because a walk asks for one in each step and shouldn't allocate a
    /// string every time.
    /// </summary>
    private static string[] NumberedClips(string name, int count)
    {
        string[] clips = new string[count];
        for (int i = 0; i < count; i++)
            clips[i] = name + i;
        return clips;
    }
}
