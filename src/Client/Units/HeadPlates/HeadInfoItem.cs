using System.Numerics;
using Orrin.Client.Ui;
using Orrin.Engine;
using Orrin.Engine.Drawing;
using Orrin.Engine.Windows;

namespace Orrin.Client.Units;

/// <summary>A name that floats over a head.</summary>
public partial class HeadInfoItem : SubItemLogic
{
    /// <summary>Where a point of the world lies on a canvas; far off it when it is behind the camera.</summary>
    public static Vector3 GetCGameObjPosOnCanvas(Node? headpoint, Camera mainCamera, Canvas canvas, Vector3 offset) => Unbuilt.Here(Vector3.Zero);

    /// <summary>Works out the name, its colour and whether there is a quest to be had.</summary>
    public void SetName() => Unbuilt.Here();

    public void ShowTalk(bool active, string content) => Unbuilt.Here();

    /// <summary>Follows the head of an actor in a film. After everything has moved.</summary>
    public void CGUpdateName(Camera mainCamera, Canvas canvas) => Unbuilt.Here();
}
