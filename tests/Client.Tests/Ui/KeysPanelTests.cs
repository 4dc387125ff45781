using System.Linq;
using Orrin.Client.Presentation;
using Orrin.Client.Ui;
using Orrin.Engine.Platform;
using Orrin.Engine.Windows;

namespace Orrin.Client.Tests.Ui;

/// <summary>A player who chooses other keys.</summary>
public sealed class KeysPanelTests : PanelFixture
{
    /// <summary>Two change places, and the arrows stay with whoever has them beside his first key.</summary>
    [Fact]
    public void NoKeyDoesTwoThings()
    {
        GameKey act = GameKey.Find("Act")!, forward = GameKey.Find("Forward")!;
        UIManager.CreatePanel<KeysPanel>();
        FinishLoading();
        foreach (var (chosen, pressed, has) in ((GameKey, Key, Key)[])[(forward, Key.Up, Key.W),
            (act, Key.Up, Key.E), (forward, Key.E, Key.E)])
        {
            List<Text> texts = [];
            NodeOf(nameof(KeysPanel))!.GetComponentsBelow(texts);
            var row = texts.First(text => text.Content.EndsWith(chosen.Description[1..], StringComparison.Ordinal)).Node.Area!;
            ClickAt(row.ToScreen(row.Rect.Centre));
            PressKey(pressed);
            Assert.Equal(has, chosen.Key);
        }
        Assert.Equal(Key.W, act.Key);
        Click(nameof(KeysPanel), "Usual");
        Assert.Equal((Key.E, Key.W), (act.Key, forward.Key));
    }
}
