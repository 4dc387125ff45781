using Orrin.Client.App;
using Orrin.Client.Ui;

namespace Orrin.Client.Login;

/// <summary>Where players sign in and choose a server.</summary>
public sealed partial class LoginPanel : PanelLogic
{
    /// <summary>The platform tells whether somebody is signed in there.</summary>
    public void OnCheckSignInCallBack(bool signIn) => Unbuilt.Here();

    /// <summary>Goes on with an account that an outside service has signed in.</summary>
    public void OnThridLoginSuccess(string uid, string pwd, SDKChannelInfo platform) => Unbuilt.Here();
}
