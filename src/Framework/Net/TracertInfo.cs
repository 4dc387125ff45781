namespace Orrin.Framework.Net;

/// <summary>One hop of a traced message.</summary>
public class TracertInfo
{
    public uint Hoptypen;
    public uint Hopstampn;
}
