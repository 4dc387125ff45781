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

/// <summary>A shower that the server sends over a scene.</summary>
public sealed class WeatherTests : AssetFixture
{
    private const int Rain = 3;

    private readonly TestTable<WeatherData> _table = new(new WeatherTpl { Id = Rain, Path = "Rain" });
    private readonly GameQuality _quality = SystemSetting.ImageQuality;
    private readonly Framework.Objects.GameScene _scene = new();

    public WeatherTests() : base(new RainImporter())
    {
        SystemSetting.ImageQuality = GameQuality.HIGH;
        new Node("sky").AddComponent<WeatherControl>();
        Enter();
    }

    private bool Rains => World.Find("rain(Clone)") != null;

    public override void Dispose()
    {
        GameSceneManager.mScene = null;
        GameSceneManager.sceneID = -1;
        SystemSetting.ImageQuality = _quality;
        _table.Dispose();
        base.Dispose();
    }

    [Fact]
    public void ItDrawsOverTheLandAndAwayAgain()
    {
        Send(Rain);
        Assert.InRange(World.Atmosphere.Overcast, 0.01f, 0.5f);
        Play(2);
        Assert.Equal(0.8f, World.Atmosphere.Overcast, 0.01f);

        Send(0);
        Assert.True(Rains);
        Play(2);
        Assert.Equal((false, 0), (Rains, World.Atmosphere.Overcast));

        // The next one comes while the last still draws away: there is only one sky.
        Send(Rain);
        Play(2);
        Send(0);
        Send(Rain);
        Play(2);
        Assert.Equal((true, 0.8f), (Rains, World.Atmosphere.Overcast));
    }

    [Fact]
    public void ItEndsAtOnceWithTheSceneAndAtLowerQuality()
    {
        Send(Rain);
        SystemSetting.ImageQuality = GameQuality.MIDDLE;
        Play(0.1);
        Assert.Equal((false, 0), (Rains, World.Atmosphere.Overcast));
        SystemSetting.ImageQuality = GameQuality.HIGH;
        Send(0);
        Send(Rain);
        Assert.True(Rains);

        GameSceneManager.sceneID = 11;
        GameSceneManager.Initialize();
        Events<SysEventServerExitScene>.Fire(new());
        GameSceneManager.Release();
        Play(0.1);
        Assert.Equal((false, 0), (Rains, World.Atmosphere.Overcast));
    }

    [Fact]
    public void RainThatIsOnItsWayTwiceComesOnce()
    {
        _scene.SetPropInt(ObjPropDefine.PropWeather, Rain);
        _scene.SetPropInt(ObjPropDefine.PropWeather, 0);
        Send(Rain);
        Assert.True(Rains);
        Send(0);
        Play(2);
        Assert.Equal((false, 0), (Rains, World.Atmosphere.Overcast));
    }

    private void Enter()
    {
        _scene.SetPropInt(ObjPropDefine.PropWeather, 0);
        GameSceneManager.mScene = _scene;
        Framework.Tools.Instance.Get<WeatherControl>()!.FollowScene();
    }

    private void Send(int weather)
    {
        _scene.SetPropInt(ObjPropDefine.PropWeather, weather);
        FinishLoading();
    }

    private void Play(double seconds)
    {
        for (double time = 0; time < seconds; time += 0.02)
            World.Step(0.02);
    }

    private sealed class RainImporter : Importer
    {
        public override IEnumerable<string> FindJobs(SourceTree sources) => ["rain"];

        public override void Import(PackJob job) =>
            job.AddTemplate("Rain.prefab", new("Rain") { Components = { new(typeof(Shower)) { ["change"] = 1f, ["clouds"] = 0.8f } } });
    }
}
