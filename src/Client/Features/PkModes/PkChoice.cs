using Orrin.Client.Messages;
using Orrin.Client.Role;

namespace Orrin.Client.Features.PkModes;

/// <summary>Asks the server to change whom the role fights, and tells the player once it has.</summary>
public sealed class PkChoice : RoleFeature
{
    private const int Everywhere = 0;
    private const int InScene = 2;

    private PkT? _asked;

    public override void OnEnter() => Observe(ObjPropDefine.PKModel, TellIfDone);

    public void Choose(PkT mode)
    {
        _asked = mode;
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_PK_MODEL, Everywhere, (int)mode);
        TellIfDone();
    }

    public static void ChooseForScene(int scene, PkT mode) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_PK_MODEL, InScene, scene, (int)mode);

    private void TellIfDone()
    {
        if (_asked is not { } mode || Role.IntOf(ObjPropDefine.PKModel, 0) != (int)mode)
            return;
        _asked = null;
        SystemText.ShowMsgTips(TextManager.GetUIString($"ChangePKModeSuccess{(int)mode}")!, PromptType.Style.SUCCESS);
    }
}
