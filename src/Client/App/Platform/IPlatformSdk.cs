namespace Orrin.Client.App;

/// <summary>
/// A platform that signs players in and sells to them. It answers through the bridge's members that begin with On, in a later frame and on the main
/// thread, with a flat JSON object.
/// </summary>
public interface IPlatformSdk
{
    PlatformLoginMethod LoginMethod { get; }

    PlatformPayMethod PayMethod { get; }

    string ChannelName { get; }

    void CheckPermission(PlatformUtils bridge);

    void RequestPermission(PlatformUtils bridge);

    void Init(PlatformUtils bridge);

    void Login(PlatformUtils bridge, string request);

    void Logout(PlatformUtils bridge);

    void CheckSignState(PlatformUtils bridge);

    void DeleteAccount(PlatformUtils bridge);

    void Pay(PlatformUtils bridge, string order);

    void CheckOrders(PlatformUtils bridge);
}
