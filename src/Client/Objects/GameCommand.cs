using Orrin.Data.Protocol;

namespace Orrin.Client.Objects;

/// <summary>Sends the game's own messages to the server.</summary>
public static partial class GameCommand
{
    /// <summary>False when nothing was sent.</summary>
    public static bool SendCustom(CustomHeader id, params object[] args) => Unbuilt.Here(false);
}
