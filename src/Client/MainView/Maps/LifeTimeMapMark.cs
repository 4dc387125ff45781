using System.Numerics;

namespace Orrin.Client.MainView.Maps;

/// <summary>Stands on the small map for some seconds.</summary>
/// <param name="onDestroy">Called when its time is over.</param>
public sealed record LifeTimeMapMark(Vector3 position, float lifeTime, string spriteName, Action? onDestroy = null);
