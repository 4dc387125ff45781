using Orrin.Client.Login;
using Orrin.Client.Objects;
using Orrin.Client.Objects.Stages;
using Orrin.Client.Tests.Scene;
using Orrin.Engine;
using Orrin.Framework.Objects;
using Orrin.Framework.Tools;

namespace Orrin.Client.Tests.Objects;

/// <summary>A small ground whose people a server names. Their models are bare nodes and come when the test says so.</summary>
public sealed class PeopledGround : IDisposable
{
    private readonly SmallGround _ground = new();
    private readonly GameCore _core = (GameCore)Instance.Get<Game>()!.GetCore();

    public PeopledGround() => _core.OnEntryScene(default, 0, null);

    public void Dispose()
    {
        ObjectManager.RemovePlayerAll();
        ObjectManager.mRole = null;
        _core.ResetGame();
        _ground.Dispose();
    }

    public CPlayerObject AddPlayer(params (string Name, object Value)[] properties) =>
        (CPlayerObject)Add(CGameObject.OBJECT_TYPES_ENUM.TYPE_PLAYER, properties)!;

    public CNpcObject AddNpc(string script, string config, params (string Name, object Value)[] properties) =>
        (CNpcObject)Add(CGameObject.OBJECT_TYPES_ENUM.TYPE_NPC, [("Script", script), ("Config", config), .. properties])!;

    /// <summary>Null when the game makes nothing of it.</summary>
    public CGameObject? Add(CGameObject.OBJECT_TYPES_ENUM type, params (string Name, object Value)[] properties) =>
        SampleServer.Add(SampleServer.NewId(), type, default, properties);

    /// <summary>The scene shows it, and its model arrives.</summary>
    public static void Show(CGameObject one)
    {
        var unit = one.mDynamicUnit!;
        unit.ins = new Node("body") { Position = unit.position };
        unit.createInsListener!();
        one.mFBX = new Node("model") { Parent = unit.ins };
        one.OnAssembleReady();
        AsyncTrigger.UpdateFrameTrigger();
        AsyncTrigger.UpdateFrameTrigger();
    }
}
