/*
 * Sends mode requests and keeps the last one in _requestedMode until the role's PKModel property
 * equals it. Then the success tip is shown once and the request is forgotten. ChooseForScene
 * remembers nothing, so it leads to no tip.
 */
using Orrin.Client.Messages;
using Orrin.Client.Role;

namespace Orrin.Client.Features.PkModes;

/// <summary>Requests another fight mode from the server, and tells the player when it has changed.</summary>
public sealed class PkChoice : RoleFeature
{
    private const int CurrentSceneMessage = 0;
    private const int NamedSceneMessage = 2;

    private PkT? _requestedMode;

    public override void OnEnter() => Observe(ObjPropDefine.PKModel, ShowIfChanged);

    public void Choose(PkT mode)
    {
        _requestedMode = mode;
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_PK_MODEL, CurrentSceneMessage, (int)mode);
        // Covers a request for the mode that is already set, where no change of the property would
        // follow.
        ShowIfChanged();
    }

    public static void ChooseForScene(int scene, PkT mode) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_PK_MODEL, NamedSceneMessage, scene, (int)mode);

    private void ShowIfChanged()
    {
        if (_requestedMode is not { } mode || Role.IntOf(ObjPropDefine.PKModel, 0) != (int)mode)
            return;
        _requestedMode = null;
        SystemText.ShowMsgTips(TextManager.GetUIString($"ChangePKModeSuccess{(int)mode}")!, PromptType.Style.SUCCESS);
    }
}
