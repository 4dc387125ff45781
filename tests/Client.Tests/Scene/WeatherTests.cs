/*
 * Drives the weather property of a scene and watches two results, the rain object in the world and
 * the overcast value of the atmosphere. A table row maps the weather number to a small prefab made
 * by RainImporter, and WeatherControl follows the scene that Enter installs. SetWeather changes
 * the property and finishes loading, then RunFrames lets time pass so that the clouds can fade in
 * or out.
 */
using Orrin.Client.Presentation;
using Orrin.Client.Scene;
using Orrin.Client.Scene.Weather;
using Orrin.Client.Tests.Resources;
using Orrin.Client.Tests.Util;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Engine;
using Orrin.Framework.Events;
using Orrin.Packer;

namespace Orrin.Client.Tests.Scene;

/// <summary>Rain that the server starts and ends in a scene.</summary>
public sealed class WeatherTests : AssetFixture
{
    private const int RainId = 3;

    private readonly TestTable<WeatherData> _table = new(new WeatherTpl { Id = RainId, Path = "Rain" });
    /// <summary>
    /// Read before the constructor body raises the quality, so that Dispose can put the earlier
    /// setting back.
    /// </summary>
    private readonly GameQuality _quality = SystemSetting.ImageQuality;
    private readonly Framework.Objects.GameScene _scene = new();

    public WeatherTests() : base(new RainImporter())
    {
        // Rain needs this quality; at MIDDLE it is removed, as a test below shows.
        SystemSetting.ImageQuality = GameQuality.HIGH;
        new Node("sky").AddComponent<WeatherControl>();
        Enter();
    }

    private bool IsRaining => World.Find("rain(Clone)") != null;

    public override void Dispose()
    {
        GameSceneManager.mScene = null;
        GameSceneManager.sceneID = -1;
        SystemSetting.ImageQuality = _quality;
        _table.Dispose();
        base.Dispose();
    }

    [Fact]
    public void RainStartsAndEndsGradually()
    {
        SetWeather(RainId);
        // Loading has already let a little of the fade happen, so a range is checked instead of an
        // exact value.
        Assert.InRange(World.Atmosphere.Overcast, 0.01f, 0.5f);
        RunFrames(2);
        Assert.Equal(0.8f, World.Atmosphere.Overcast, 0.01f);

        SetWeather(0);
        // The rain object outlives the request to end, because it stays until the clouds have
        // faded.
        Assert.True(IsRaining);
        RunFrames(2);
        Assert.Equal((false, 0), (IsRaining, World.Atmosphere.Overcast));

        // The rain starts again while the clouds are still fading.
        SetWeather(RainId);
        RunFrames(2);
        SetWeather(0);
        SetWeather(RainId);
        RunFrames(2);
        Assert.Equal((true, 0.8f), (IsRaining, World.Atmosphere.Overcast));
    }

    [Fact]
    public void RainEndsAtOnceWithTheSceneAndAtLowerQuality()
    {
        SetWeather(RainId);
        SystemSetting.ImageQuality = GameQuality.MIDDLE;
        // A tenth of a second is far shorter than the one-second fade, so reaching 0 here means
        // that the rain was cut off and didn't fade.
        RunFrames(0.1);
        Assert.Equal((false, 0), (IsRaining, World.Atmosphere.Overcast));
        SystemSetting.ImageQuality = GameQuality.HIGH;
        // Passing through 0 makes the next request a change of the property, since it still holds
        // the rain's number.
        SetWeather(0);
        SetWeather(RainId);
        Assert.True(IsRaining);

        GameSceneManager.sceneID = 11;
        GameSceneManager.Initialize();
        Events<SysEventServerExitScene>.Fire(new());
        GameSceneManager.Release();
        RunFrames(0.1);
        Assert.Equal((false, 0), (IsRaining, World.Atmosphere.Overcast));
    }

    [Fact]
    public void RainThatIsRequestedTwiceStartsOnce()
    {
        // These two changes come before loading is finished, so the first request is withdrawn
        // while its prefab may still be on the way. If it produced a second rain, ending the
        // weather once would leave a copy in the world.
        _scene.SetPropInt(ObjPropDefine.PropWeather, RainId);
        _scene.SetPropInt(ObjPropDefine.PropWeather, 0);
        SetWeather(RainId);
        Assert.True(IsRaining);
        SetWeather(0);
        RunFrames(2);
        Assert.Equal((false, 0), (IsRaining, World.Atmosphere.Overcast));
    }

    private void Enter()
    {
        _scene.SetPropInt(ObjPropDefine.PropWeather, 0);
        GameSceneManager.mScene = _scene;
        Framework.Tools.Instance.Get<WeatherControl>()!.FollowScene();
    }

    private void SetWeather(int weather)
    {
        _scene.SetPropInt(ObjPropDefine.PropWeather, weather);
        FinishLoading();
    }

    private void RunFrames(double seconds)
    {
        for (double time = 0; time < seconds; time += 0.02)
            World.Step(0.02);
    }

    private sealed class RainImporter : Importer
    {
        public override IEnumerable<string> FindJobs(SourceTree sources) => ["rain"];

        /// <summary>
        /// The clouds take one second to change and reach 0.8, which is why the tests run two
        /// seconds and then expect exactly that value.
        /// </summary>
        public override void Import(PackJob job) =>
            job.AddTemplate("Rain.prefab", new("Rain") { Components = { new(typeof(Shower)) { ["change"] = 1f, ["clouds"] = 0.8f } } });
    }
}
