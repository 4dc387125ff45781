using Orrin.Data.Protocol;
using Orrin.Data.Tables;

namespace Orrin.LocalServer.Features;

/// <summary>A shower that passes over a scene now and then.</summary>
public sealed class ShowerRule : SceneEvent
{
    /// <summary>A row of the client's table "Weather".</summary>
    public int Weather { get; set; }
}

/// <summary>Only the server reads this table.</summary>
public sealed class Showers : TemplateDict<int, ShowerRule>;

/// <summary>Starts the showers of the table <see cref="Showers"/>.</summary>
internal sealed class ShowerEvents : IFeature
{
    public void Register(FeatureTable features) => SceneEvent.Schedule<Showers, ShowerRule>(features, static (_, scene, rule) =>
    {
        scene.Set(ObjPropDefine.PropWeather, rule.Weather);
        return () => scene.Set(ObjPropDefine.PropWeather, 0);
    });
}
