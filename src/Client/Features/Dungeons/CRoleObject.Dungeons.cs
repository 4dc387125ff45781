using Orrin.Client.Scene;

namespace Orrin.Client.Role;

public partial class CRoleObject
{
    /// <summary>The instance is one that is seen from near by.</summary>
    public bool CheckCloseCamera() => Unbuilt.Here(false);

    private void SecretInitialize()
    {
        InitLocalSecretData();
        InitSecretPass(GameSceneManager.sceneID);
    }

    private void InitLocalSecretData() => Unbuilt.Here();

    private void InitSecretPass(int sceneID) => Unbuilt.Here();
}
