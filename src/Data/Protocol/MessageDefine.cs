namespace Orrin.Data.Protocol;

/// <summary>The numbers inside custom messages, usually the first value after the message id.</summary>
/// <remarks>Not static, so that the game can derive a class of the same name with the records it decodes.</remarks>
public abstract partial class MessageDefine;
