using Orrin.Framework.Objects;

namespace Orrin.Client.Login;

/// <summary>The application as the login sees it: the server's world and who plays in it.</summary>
public partial class Game
{
    private readonly GameCore _core = new();

    /// <summary>The player has signed in.</summary>
    public bool IsLogined { get; set; }

    public IGameCore GetCore() => Unbuilt.Here(_core);

    /// <summary>Ends the game that is on and goes back to the login.</summary>
    public void TerminateGame() => Unbuilt.Here();
}
