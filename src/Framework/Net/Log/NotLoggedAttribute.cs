namespace Orrin.Framework.Net.Log;

/// <summary>Keeps a value out of the logs: secrets, and binary data that nobody can read.</summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public sealed class NotLoggedAttribute : Attribute;
