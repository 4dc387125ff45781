/*
 * Sends the player between scenes from the server's side and checks memory and the repair of
 * damaged files. The constructor brings the role into the world, and SendTo then moves it on the
 * server, so the client has to follow. Travel repeats this for a list of scenes and returns the
 * memory use at the end.
 */
using System.IO;
using System.Linq;
using Orrin.Client.App;
using Orrin.Client.Objects;
using Orrin.Client.Scene;
using Orrin.Client.Scene.Weather;
using Orrin.Client.Ui;
using Orrin.Engine.Drawing;
using Orrin.Framework.Tools;

namespace Orrin.Desktop.Tests;

/// <summary>Changes of scene in the whole game.</summary>
public sealed class SceneTests : GameFixture
{
    public SceneTests() : base("scenes") => _player.EnterWorld();

    /// <summary>The limits are below the memory of a scene, but leave space for other characters and large pictures in windows.</summary>
    [Fact]
    public void TenChangesDoNotIncreaseTheMemory()
    {
        // The first trip visits the three scenes of the second, so whatever stays loaded after a
        // first visit is already counted. Both trips end in scene 12, which makes the two readings
        // comparable.
        var before = Travel(12, 13, 11, 12);
        var after = Travel(13, 11, 12, 12, 11, 13, 12, 13, 11, 12);
        Assert.True(
            after.Objects - before.Objects < 8_000_000 && after.Graphics - before.Graphics < 40_000_000, $"from {before} to {after}");
    }

    [Theory]
    [InlineData("cut short")]
    [InlineData("garbled")]
    public void ADamagedSceneIsRepairedAndCanBeLoadedAgain(string damage)
    {
        // A downloaded file replaces the packaged one. The folder may still have files of earlier packs.
        string packed = Directory.GetFiles(Path.Combine(Config.mstrStreamedRootPath, Config.assetbundleDirName, "assetdata/scenes/1003"))
            .MaxBy(File.GetLastWriteTimeUtc)!;
        string damaged = Config.GetLocalABPath("assetdata/scenes/1003/" + Path.GetFileName(packed));
        Directory.CreateDirectory(Path.GetDirectoryName(damaged)!);
        // "cut short" keeps the first 5000 bytes. "garbled" keeps the length and overwrites 2000
        // bytes from the middle on, with a fixed seed, so each run has the same damage.
        byte[] original = File.ReadAllBytes(packed), broken = damage == "garbled" ? [.. original] : original[..5000];
        if (damage == "garbled")
            new Random(1).NextBytes(broken.AsSpan(broken.Length / 2, 2000));
        File.WriteAllBytes(damaged, broken);

        SendTo(13);
        _player.WaitFor<SystemPrompt>();
        _player.WaitUntil(() => UIManager.GetPanelScript<LoadingPanel>()?.IsShow() != true, "the loading window to make way");
        _player.Wait(0.5);
        _player.TakeScreenshot("damaged");
        // The file must equal the packaged one before the prompt is confirmed, because the
        // confirmation loads the scene again.
        _player.WaitUntil(() => File.ReadAllBytes(damaged).AsSpan().SequenceEqual(original), "the file's repair");
        _player.Click<SystemPrompt>("sure");
        _player.WaitUntil(() => ObjectManager.mRole is { IsRoleReady: true } && GameSceneManager.scene?.sceneID == 1003, "the mountain");
        _player.WaitUntil(() => Instance.Get<WeatherControl>()!.Node.FindBelow("leaves") != null, "its weather");
    }

    private void SendTo(int scene) => _services.Game.Change(world => world.Players.Single().GoTo(world.Scene(scene)!));

    private MemoryUse Travel(params int[] scenes)
    {
        foreach (int scene in scenes)
        {
            // The old role must be remembered before the move, since WaitForRole would otherwise
            // accept it while it is still ready.
            var previous = ObjectManager.mRole;
            SendTo(scene);
            _player.WaitForRole(previous);
            _player.Wait(2);
            // Only what is drawn takes graphics memory.
            _player.TakeScreenshot($"{scene}");
        }
        return Player.Memory;
    }
}
