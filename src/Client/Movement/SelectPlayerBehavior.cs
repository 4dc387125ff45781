using System.Numerics;
using Orrin.Client.MainView;
using Orrin.Client.Quests;
using Orrin.Client.Scene;
using Orrin.Engine.Drawing;
using Orrin.Engine.Input;
using Orrin.Engine.Picking;

namespace Orrin.Client.Movement;

/// <summary>Handles clicks on characters in the world.</summary>
public static class SelectPlayerBehavior
{
    /// <summary>The search radius around the clicked character.</summary>
    private const float Range = 4.5f;

    private const int MaxPlayers = 3;

    /// <summary>In pixels. A touch on an NPC is no click if it moves further.</summary>
    private const float MaxClickMovement = 8;

    /// <summary>The pressed NPC, and how far the touch has moved since. A click sends the role there.</summary>
    private static (CNpcObject Npc, Vector2 Movement)? s_pressed;

    [LiveResult]
    private static SelectionBlock? Window => PlayerMainPanel.Get<SelectionBlock>();

    /// <summary>Once a frame.</summary>
    public static void MineUpdate()
    {
        var world = World.Current;
        if (world.Input.TouchCount == 0 || world.Input.Touches[0] is var touch && world.Pointers.IsOverWindow(touch))
        {
            s_pressed = null;
            return;
        }
        if (touch.Phase == TouchPhase.Began)
            s_pressed = People.FindAt(touch.Position) is { } npc ? (npc, default) : null;
        if (s_pressed is { } pressed)
        {
            // A second finger turns the camera or zooms.
            Vector2 movement = pressed.Movement + touch.Movement;
            bool isClick = movement.Length() <= MaxClickMovement && world.Input.TouchCount == 1;
            s_pressed = isClick && touch.Phase != TouchPhase.Ended ? (pressed.Npc, movement) : null;
            if (isClick && touch.Phase == TouchPhase.Ended && ObjectManager.FindObject(pressed.Npc.mstrIdent) == pressed.Npc)
                People.TalkTo(pressed.Npc);
        }
        else if (ObjectManager.mRole?.mDynamicUnit is not { moving: false })
            CanelPlayer();
        else if (touch.Phase == TouchPhase.Began)
            SelectPlayer(OnSelectPlayer, touch.Position);
    }

    /// <summary>Finds who can be selected near the character at a point of the screen.</summary>
    public static CGameObject?[]? SelectPlayer(Action<CGameObject?[]>? callback, Vector2 screenPos)
    {
        if (GameSceneManager.scene?.mainCamera.OrNull() is not { } camera || FindBody(camera.ScreenToRay(screenPos)) is not { } position)
            return null;
        var found = ObjectManager.FindObjectsByPos(position, Range, MaxPlayers);
        if (found is not null)
            callback?.Invoke(found);
        return found;
    }

    public static void OnSelectPlayer(CGameObject?[] objs)
    {
        if (objs.Length > 0)
            Window?.ShowSelectUI(objs);
    }

    /// <summary>Ends the selection.</summary>
    public static void CanelPlayer() => Window?.HideSelectUI();

    private static Vector3? FindBody(Ray ray) =>
        World.Current.Pick(ray, GameLayer.Mask_Player | GameLayer.Mask_NPC)?.Collider.Node.Position;
}
