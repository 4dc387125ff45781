using Orrin.Client.Ui;

namespace Orrin.Client.MainView;

/// <summary>What is always on the screen: role, map, skills, chat and the buttons of all features.</summary>
public partial class PlayerMainPanel : PanelLogic
{
    /// <summary>Lets go of the role when its scene ends.</summary>
    public void OnSceneExit() => Unbuilt.Here();
}
