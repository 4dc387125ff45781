using System.Numerics;

namespace Orrin.Client.MainView.Maps;

/// <summary>A mark that the minimap shows for some seconds.</summary>
/// <param name="onDestroy">Called when its time is over, unless the minimap has been cleared before.</param>
public sealed record LifeTimeMapMark(Vector3 position, float lifeTime, string spriteName, Action? onDestroy = null);
