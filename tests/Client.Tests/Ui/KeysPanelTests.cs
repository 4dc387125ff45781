/*
 * Drives the window of key settings with real clicks and key presses, and checks that no two
 * actions end up with the same key.
 */
using System.Linq;
using Orrin.Client.Presentation;
using Orrin.Client.Ui;
using Orrin.Engine.Platform;
using Orrin.Engine.Windows;

namespace Orrin.Client.Tests.Ui;

public sealed class KeysPanelTests : PanelFixture
{
    /// <summary>Two actions swap their keys, and an arrow key stays with the action that has it as its second key.</summary>
    [Fact]
    public void EachKeyHasOneAction()
    {
        GameKey act = GameKey.Find("Act")!, forward = GameKey.Find("Forward")!;
        UIManager.CreatePanel<KeysPanel>();
        FinishLoading();
        foreach (var (action, pressed, expected) in ((GameKey, Key, Key)[])[(forward, Key.Up, Key.W),
            (act, Key.Up, Key.E), (forward, Key.E, Key.E)])
        {
            List<Text> texts = [];
            NodeOf(nameof(KeysPanel))!.GetComponentsBelow(texts);
            // The row is found by the action's description without its first character, so a
            // difference in that character doesn't matter. The texts are collected anew for each
            // round.
            var row = texts.First(text => text.Content.EndsWith(action.Description[1..], StringComparison.Ordinal)).Node.Area!;
            ClickAt(row.ToScreen(row.Rect.Centre));
            PressKey(pressed);
            Assert.Equal(expected, action.Key);
        }
        // Forward took E from Act, so Act received W, the key that Forward had before.
        Assert.Equal(Key.W, act.Key);
        Click(nameof(KeysPanel), "Usual");
        Assert.Equal((Key.E, Key.W), (act.Key, forward.Key));
    }
}
