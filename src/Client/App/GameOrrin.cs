using Orrin.Client.Login;
using Orrin.Engine;

namespace Orrin.Client.App;

/// <summary>Drives the game, frame by frame.</summary>
public sealed partial class GameOrrin : Component
{
    /// <summary>The connection was lost and the same game goes on.</summary>
    public static bool isContinueGame { get; private set; }

    /// <summary>The account had no role at its last login.</summary>
    public static bool isNewCreateRole { get; private set; }

    /// <summary>Opens a window of the login, before its scene.</summary>
    public static void CreateLoginStage(LoginStageLoader.LoginStage stage) => Unbuilt.Here();

    /// <summary>Ends the scene behind the login windows.</summary>
    public static void DestroyLoginStage() => Unbuilt.Here();
}
