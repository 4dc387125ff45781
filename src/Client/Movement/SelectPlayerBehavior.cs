using System.Numerics;
using Orrin.Client.MainView;
using Orrin.Client.Quests;
using Orrin.Client.Scene;
using Orrin.Engine.Drawing;
using Orrin.Engine.Input;
using Orrin.Engine.Picking;

namespace Orrin.Client.Movement;

/// <summary>Lets the player choose people in the world by a click. The main window shows whom he may mean, until he walks on.</summary>
public static class SelectPlayerBehavior
{
    /// <summary>How far from the place that was hit somebody may stand.</summary>
    private const float Range = 4.5f;

    private const int Most = 3;

    /// <summary>A press that goes further turns the view, and is no click.</summary>
    private const float Slack = 8;

    /// <summary>Whom a press has met, and how far it has gone since: a click on him leads there.</summary>
    private static (CNpcObject Npc, Vector2 Way)? s_met;

    [LiveResult]
    private static SelectionBlock? Window => PlayerMainPanel.Get<SelectionBlock>();

    /// <summary>Once a frame.</summary>
    public static void MineUpdate()
    {
        var world = World.Current;
        if (world.Input.TouchCount == 0 || world.Input.Touches[0] is var touch && world.Pointers.IsOverWindow(touch))
        {
            s_met = null;
            return;
        }
        if (touch.Phase == TouchPhase.Began)
            s_met = People.FindAt(touch.Position) is { } npc ? (npc, default) : null;
        if (s_met is { } met)
        {
            // With a second finger he turns the view, or comes nearer.
            Vector2 way = met.Way + touch.Movement;
            bool isClick = way.Length() <= Slack && world.Input.TouchCount == 1;
            s_met = isClick && touch.Phase != TouchPhase.Ended ? (met.Npc, way) : null;
            if (isClick && touch.Phase == TouchPhase.Ended && ObjectManager.FindObject(met.Npc.mstrIdent) == met.Npc)
                People.Address(met.Npc);
        }
        else if (ObjectManager.mRole?.mDynamicUnit is not { moving: false })
            CanelPlayer();
        else if (touch.Phase == TouchPhase.Began)
            SelectPlayer(OnSelectPlayer, touch.Position);
    }

    /// <summary>Finds whom a point of the screen shows, and who stands around.</summary>
    public static CGameObject?[]? SelectPlayer(Action<CGameObject?[]>? callback, Vector2 screenPos)
    {
        if (GameSceneManager.scene?.mainCamera.OrNull() is not { } camera || FindBody(camera.ScreenToRay(screenPos)) is not { } place)
            return null;
        var found = ObjectManager.FindObjectsByPos(place, Range, Most);
        if (found is not null)
            callback?.Invoke(found);
        return found;
    }

    public static void OnSelectPlayer(CGameObject?[] objs)
    {
        if (objs.Length > 0)
            Window?.ShowSelectUI(objs);
    }

    /// <summary>Takes the choice away.</summary>
    public static void CanelPlayer() => Window?.HideSelectUI();

    private static Vector3? FindBody(Ray ray) =>
        World.Current.Pick(ray, GameLayer.Mask_Player | GameLayer.Mask_NPC)?.Collider.Node.Position;
}
