using Orrin.Client.Ui;
using Orrin.Engine;
using Orrin.Framework.Tools;

namespace Orrin.Client.Login;

/// <summary>The scene behind the login windows. It opens the window of its stage when it is there.</summary>
public sealed partial class LoginStageLoader : Component
{
    public enum LoginStage
    {
        None = 0,
        Login = 1,
        ChooseRole = 2,
        CreateRole = 3,
    }

    public LoginStage curStage { get; set; }

    public void CameraAnimation() => Unbuilt.Here();

    /// <summary>Lets everything go before the scene ends.</summary>
    public void ClearData() => Unbuilt.Here();

    protected override void OnCreated() => Instance.Set(this);

    protected override void OnFirstFrame()
    {
        Unbuilt.Here();
        switch (curStage)
        {
            case LoginStage.Login: UIManager.CreatePanel<LoginPanel>(); break;
            case LoginStage.ChooseRole: UIManager.CreatePanel<ChooseRolePanel>(); break;
            case LoginStage.CreateRole: UIManager.CreatePanel<CreateRolePanel>(); break;
        }
    }
}
