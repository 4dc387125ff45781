namespace Orrin.Data.Protocol;

public abstract partial class MessageDefine
{
    public enum C2S_Achievement_Sub_Msg
    {
        MSG2_CS_ACHIEVEMENT_SUB_MSG_NONE = 0,
        MSG2_CS_ACHIEVEMENT_DST_REQ_AWARD = 1,
        MSG2_CS_ACHIEVEMENT_DST_REQ_AWARD_ALL = 2,
    }

    public enum S2C_Achivement_Sub_Msg
    {
        MSG2_SC_ACHIEVEMENT_DST_REQ_AWARD = 1,
        MSG2_SC_ACHIEVEMENT_DST_REQ_AWARD_ALL = 2,
        MSG2_SC_ACHIEVEMENT_DST_NEW_FINSH = 3,
    }

    public enum ACHIEVEMENT_STATE_TYPE
    {
        ACHIEVEMENT_STATE_TYPE_UNFINISHED = 0,

        /// <summary>Reached, but the award hasn't been taken yet.</summary>
        ACHIEVEMENT_STATE_TYPE_CANGETREWARD = 1,
        ACHIEVEMENT_STATE_TYPE_FINISHED = 2,
    }

    public enum C2S_Title_Sub_Msg
    {
        MSG2_CS_TITLE_OPERATE_USE = 1,
        MSG2_CS_TITLE_OPERATE_REMOVE = 2,

        /// <summary>The player has looked at a new title.</summary>
        MSG2_CS_TITLE_OPERATE_CLEARNEW = 3,
    }

    public enum S2C_Title_Sub_Msg
    {
        MSG2_SC_TITLE_OPERATE_USE = 1,
        MSG2_SC_TITLE_OPERATE_REMOVE = 2,
        MSG2_SC_TITLE_OPERATE_CLEARNEW = 3,
        MSG2_SC_TITLE_NOTE_NEW = 4,
    }

    public enum CSPublicOfficeMsg
    {
        C2S_PEERAGE_SUBMSG_UPGRADE = 1,
        C2S_PEERAGE_SUBMSG_RECEIVE_WAGE = 2,
    }

    public enum SCPublicOfficeMsg
    {
        /// <summary>The player has been promoted.</summary>
        SC_PUBLIC_OFFICE_UPGRADE_RES_STRING_1 = 0,

        /// <summary>The player's power is too low.</summary>
        SC_PUBLIC_OFFICE_UPGRADE_RES_STRING_2 = 1,

        /// <summary>The player has too little merit.</summary>
        SC_PUBLIC_OFFICE_UPGRADE_RES_STRING_3 = 2,
        SC_PUBLIC_OFFICE_MAX = 3,
    }
}
