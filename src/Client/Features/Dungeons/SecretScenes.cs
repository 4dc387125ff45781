using Orrin.Client.Messages;
using Orrin.Client.Role;
using Orrin.Client.Scene;

namespace Orrin.Client.Features.Dungeons;

/// <summary>The dungeons that the player enters alone, and what drops there.</summary>
public sealed class SecretScenes : RoleFeature
{
    public readonly CloneSceneRecordData cloneSceneRecordData = new();
    public readonly SecretDailyDropRecordData secretDailyDropRecordData = new();
    public readonly KillMonsterNumRecordData killMonsterNumRecordData = new();
    public readonly DcDropData dcDropRecordData = new();
    public readonly DropLimitData dropLimitRecordData = new();

    /// <summary>The daily dungeons by the kind of their scene.</summary>
    public static readonly Dictionary<SceneMode, List<SecretItemTpl>> m_dailyZones = [];

    public int secretIndex => Role.IntOf(ObjPropDefine.SecretIndex, 0);

    public override void OnEnter()
    {
        Mirror(cloneSceneRecordData);
        Mirror(secretDailyDropRecordData);
        Mirror(killMonsterNumRecordData);
        Mirror(dcDropRecordData);
        Mirror(dropLimitRecordData);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_SECRET_SCENE, OnLogicSecretScene);
    }

    public override void OnReady()
    {
        InitLocalSecretData();
        InitSecretPass(GameSceneManager.sceneID);
    }

    /// <summary>The instance is one that is seen from near by.</summary>
    public bool CheckCloseCamera() => Unbuilt.Here(false);

    /// <summary>Shows the dungeon of a scene, to be entered.</summary>
    public void OpenSecretPanel(int sceneId) => Unbuilt.HereForPress();

    private void InitLocalSecretData() => Unbuilt.Here();

    private void InitSecretPass(int sceneID) => Unbuilt.Here();

    private void OnLogicSecretScene(MessageValues read) => Unbuilt.Here();
}
