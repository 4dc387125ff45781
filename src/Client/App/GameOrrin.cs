using Orrin.Engine;

namespace Orrin.Client.App;

/// <summary>Drives the game, frame by frame.</summary>
public partial class GameOrrin : Component
{
    /// <summary>The connection was lost and the same game goes on.</summary>
    public static bool isContinueGame => Unbuilt.Here(false);

    /// <summary>Ends the scene behind the login windows.</summary>
    public static void DestroyLoginStage() => Unbuilt.Here();
}
