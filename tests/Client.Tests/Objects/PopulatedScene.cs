using Orrin.Client.Login;
using Orrin.Client.Objects;
using Orrin.Client.Objects.Stages;
using Orrin.Client.Tests.Scene;
using Orrin.Engine;
using Orrin.Framework.Objects;
using Orrin.Framework.Tools;

namespace Orrin.Client.Tests.Objects;

/// <summary>
/// A flat scene with objects that a server adds. Their models are empty nodes, which only exist after <see cref="Show"/>.
/// </summary>
public sealed class PopulatedScene : IDisposable
{
    private readonly FlatScene _scene = new();
    private readonly GameCore _core = (GameCore)Instance.Get<Game>()!.GetCore();

    public PopulatedScene() => _core.OnEntryScene(default, 0, null);

    public void Dispose()
    {
        ObjectManager.RemovePlayerAll();
        ObjectManager.mRole = null;
        _core.ResetGame();
        _scene.Dispose();
    }

    public CPlayerObject AddPlayer(params (string Name, object Value)[] properties) =>
        (CPlayerObject)Add(CGameObject.OBJECT_TYPES_ENUM.TYPE_PLAYER, properties)!;

    public CNpcObject AddNpc(string script, string config, params (string Name, object Value)[] properties) =>
        (CNpcObject)Add(CGameObject.OBJECT_TYPES_ENUM.TYPE_NPC, [("Script", script), ("Config", config), .. properties])!;

    /// <summary>Returns null if the game doesn't create an object for it.</summary>
    public CGameObject? Add(CGameObject.OBJECT_TYPES_ENUM type, params (string Name, object Value)[] properties) =>
        SampleServer.Add(SampleServer.NewId(), type, default, properties);

    /// <summary>Shows an object, as if its model had loaded.</summary>
    public static void Show(CGameObject obj)
    {
        var unit = obj.mDynamicUnit!;
        unit.ins = new Node("body") { Position = unit.position };
        unit.createInsListener!();
        obj.mFBX = new Node("model") { Parent = unit.ins };
        obj.OnAssembleReady();
        AsyncTrigger.UpdateFrameTrigger();
        AsyncTrigger.UpdateFrameTrigger();
    }
}
