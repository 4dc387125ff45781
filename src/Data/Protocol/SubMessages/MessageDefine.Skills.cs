/*
 * Gives names to the numbers used for skill, meridian, hit and display messages. The enums are
 * independent of each other: each has its own numbering, so a value means something only together
 * with its enum. Members carry explicit numbers, so reordering lines changes nothing, but changing
 * a number changes what it stands for.
 */
namespace Orrin.Data.Protocol;

public abstract partial class MessageDefine
{
    /// <summary>
    /// Starts at 1, so a default value of 0 matches no member.
    /// </summary>
    public enum CustomSkillSetupMsg
    {
        ESKILL_SETUP_UPGRADE_CITTA = 1,
        C2S_ESKILL_UPGRADE_MULTI = 2,
        ESKILL_SETUP_SKILL_UNLOCKED = 3,
        ESKILL_PASSIVE_SKILL_RESET_SUC = 4,
    }

    public enum MeridianC2SMsg
    {
        MERIDIAN_C2S_SINGLE_ADD_EXP = 0,
        MERIDIAN_C2S_BIANSTONE_LEVEL_UP = 1,
        MERIDIAN_C2S_BIANSTONE_EXTRACT = 2,
        MERIDIAN_C2S_EXTRACT_SAVE_PAK = 3,
    }

    /// <summary>
    /// Not numbered like the requests: the level-up is 1 in MeridianC2SMsg, but its success is 0
    /// here.
    /// </summary>
    public enum MeridianS2CMsg
    {
        MERIDIAN_S2C_BIANSTONE_LEVEL_UP_SUC = 0,
        MERIDIAN_S2C_BIANSTONE_EXTRACT_SUC = 1,
    }

    /// <summary>
    /// Invalid is -1, because 0 is already a miss; a variable left at its default therefore reads
    /// as a miss.
    /// </summary>
    public enum EHIT_TYPE
    {
        HIT_TYPE_INVALID = -1,
        PHY_HIT_TYPE_MISS = 0,
        PHY_HIT_TYPE_DODGE = 1,
        PHY_HIT_TYPE_VA = 2,
        PHY_HIT_TYPE_NORMAL = 3,
        PHY_HIT_TYPE_ADDHP = 4,
        PHY_HIT_TYPE_GAINT = 5,
        ATTACK_POWER_RISE = 6,
        BUFF_HIT_DECHP = 7,
    }

    /// <summary>
    /// The numbers don't follow the course of a skill: SKILL_AFTER_HIT is 8, above SKILL_FINISH at
    /// 6. Don't compare them to tell which comes first.
    /// </summary>
    public enum ESkillEventType
    {
        UNKNOW_TYPE = 0,
        SKILL_BEGIN = 1,
        SKILL_PREPARE = 2,
        SKILL_AFTER_PREPARE = 3,
        SKILL_BEFORE_HIT = 4,
        SKILL_HIT_DAMAGE = 5,
        SKILL_FINISH = 6,
        SKILL_BREAK = 7,
        SKILL_AFTER_HIT = 8,
        MAX_EVENT_TYPE = 30,
    }

    /// <summary>
    /// Numbered differently from EHIT_TYPE, so a cast between them goes wrong: a dodge is 6 here
    /// but 1 there.
    /// </summary>
    public enum ESkillStageEffectType
    {
        eSkillStageEffectType_None = 0,
        eSkillStageEffectType_DecHP = 1,
        eSkillStageEffectType_Miss = 2,
        eSkillStageEffectType_Hits = 3,
        eSkillStageEffectType_AddHP = 4,
        eSkillStageEffectType_VA = 5,
        eSkillStageEffectType_Dodge = 6,
        eSkillStageEffectType_PlayEffect = 7,
        eSkillStageEffectType_BeHitAttack = 8,
        eSkillStageEffectType_Gaint = 9,
        eSkillStageEffectType_Dec_CD = 10,
    }

    public enum ESkillStageTargetType
    {
        SKILL_STAGE_TARGET_TYPE_NONE = 0,
        SKILL_STAGE_TARGET_TYPE_TARGET = 1,
        SKILL_STAGE_TARGET_TYPE_POSITION = 2,
        SKILL_STAGE_TARGET_TYPE_MULTI_POSITION = 3,
        SKILL_STAGE_TARGET_TYPE_MULTI_TARGET = 4,
    }

    public enum ESkillStageType
    {
        SKILL_STAGE_TYPE_NONE = 0,
        SKILL_STAGE_TYPE_BEGIN = 1,
        SKILL_STAGE_TYPE_PREPARE = 2,
        SKILL_STAGE_TYPE_LEAD = 3,
        SKILL_STAGE_TYPE_EFFECT = 4,
        SKILL_STAGE_TYPE_BREAK = 5,
        SKILL_STAGE_TYPE_FINISH = 6,
        SKILL_STAGE_TYPE_RESET_DEST = 7,
        SKILL_STAGE_TYPE_MAX = 8,
    }

    public enum CustomDisplayType
    {
        CUSTOM_ADD_HP = 0,
        CUSTOM_DEC_HP_WITH_EFFECT = 1,
        CUSTOM_PLAY_CG = 2,
        CUSTOM_ADD_EFFECT_TO_OBJ = 3,
        CUSTOM_ADD_EFFECT_TO_POS = 4,
    }
}
