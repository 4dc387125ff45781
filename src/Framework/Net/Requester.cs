using Orrin.Framework.Objects;

namespace Orrin.Framework.Net;

/// <summary>Builds and sends what the client says on the main connection.</summary>
public class Requester(IGameCore core)
{
    protected IGameCore Core => core;
}
