namespace Orrin.Framework.Net.Log;

/// <summary>Marks what no log may show: secrets, and bytes that say nothing to people.</summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public sealed class NotLoggedAttribute : Attribute;
