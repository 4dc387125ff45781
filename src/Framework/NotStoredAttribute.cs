namespace Orrin.Framework;

/// <summary>
/// Leaves a public field or property out of stored objects and of copies. Derive from it to say why a member isn't stored.
/// </summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public class NotStoredAttribute : Attribute;
