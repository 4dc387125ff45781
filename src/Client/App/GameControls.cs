/*
 * Creates the long-lived GameControl node, which is kept across scenes, and attaches the feature
 * components to it; the weather gets a node of its own.
 */
using Orrin.Client.App.Inspector;
using Orrin.Client.Combat;
using Orrin.Client.Movement;
using Orrin.Client.Presentation;
using Orrin.Client.Quests.Talk;
using Orrin.Client.Scene.Weather;
using Orrin.Client.Units;

namespace Orrin.Client.App;

/// <summary>Components of features that live as long as the game.</summary>
internal static class GameControls
{
    public static void Build()
    {
        var node = new Node("GameControl") { KeepsAcrossScenes = true };
        node.AddComponent<SoundControl>();
        node.AddComponent<CrossMapControl>();
        node.AddComponent<DialogControl>();
        node.AddComponent<CharacterCombineControl>();
        node.AddComponent<CNpcTalkControl>();
        node.AddComponent<InspectorKey>();
        node.AddComponent<FightControl>();
        // Not marked to be kept across scenes itself. The camera is looked up by its tag when
        // Build runs.
        new Node("Weather", World.Current.FindByTag("MainCamera")).AddComponent<WeatherControl>();
    }
}
