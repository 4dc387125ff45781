namespace Orrin.Data.Protocol;

public abstract partial class MessageDefine
{
    /// <summary>Client messages about a quiz, in spite of the name.</summary>
    public enum Answer_S2C_SubMsg
    {
        ANSWER_C2S_SUBMSG_START = 1,
        ANSWER_C2S_SUBMSG_STOP = 2,
    }

    /// <summary>Server messages about a quiz, in spite of the name.</summary>
    public enum Answer_C2S_SubMsg
    {
        ANSWER_S2C_SUBMSG_RESOPND = 1,
        ANSWER_S2C_SUBMSG_STOP = 2,
    }
}
