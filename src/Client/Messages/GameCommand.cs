using Orrin.Client.Login;
using Orrin.Framework.Net;
using Orrin.Framework.Values;

namespace Orrin.Client.Messages;

/// <summary>Sends requests to the server. A request that can't be sent returns false.</summary>
public static class GameCommand
{
    private static Requester? Requester => Instance.Get<Game>()?.GetCore().GetMainRequester();

    /// <summary>Sends a feature's request.</summary>
    /// <param name="objects">Usually the first value says what is requested, as a member of one of the enumerations in MessageDefine.
    /// Possible are int, long, float, double, string, <see cref="WideStr"/>, <see cref="ObjectID"/> and <see cref="ValueList"/>.
    /// Bools and enumerations are sent as whole numbers.</param>
    public static bool SendCustom(CustomHeader iMsg, params object[] objects) => SendCustom((int)iMsg, objects);

    public static bool SendCustom(int iMsg, params object[] objects) => Requester?.OnCustom(iMsg, objects) ?? false;

    /// <summary>
    /// Sends a command of a game master. Commands that hide or show the role also take effect here. Commands for the window camera only
    /// take effect here, and aren't sent.
    /// </summary>
    public static bool SendGM(string content)
    {
        if (ObjectManager.mRole?.mFBX.OrNull() is { } model)
            model.Active = content.Contains("Invisible 1") ? false : content.Contains("Invisible 0") || model.Active;

        float? depth = content.Contains("UICamera -2") ? -2 : content.Contains("UICamera 1") ? 1 : null;
        if (depth is null)
            return SendCustom(CustomHeader.CLIENT_CUSTOMMSG_GM, WideStr.Make(content));
        if (UIManager.GetCurrentCamera() is { } camera)
            camera.Depth = depth.Value;
        return true;
    }

    /// <summary>Reports a movement of the role.</summary>
    public static bool RequstMove(
        int iModel, float fsrcX, float fsrcZ, float fReqX, float fReqZ, float fHeight, float fSpeed, FastMotionType type) =>
        Requester?.OnRequestMove(iModel, fsrcX, fsrcZ, fReqX, fReqZ, fHeight, fSpeed, (int)type) ?? false;

    /// <summary>Reports that the role stands still at this place.</summary>
    /// <param name="fOri">In radians.</param>
    public static bool RequstStop(float fReqX, float fReqY, float fReqZ, float fOri) =>
        Requester?.OnStopMove(fReqX, fReqY, fReqZ, fOri) ?? false;

    /// <summary>Selects an object in order to use one of its functions.</summary>
    public static bool Select(string strIdent, int iFuncId) => Requester?.OnSelectTarget(strIdent, iFuncId) ?? false;

    public static bool Speech(string strInfo) => Requester?.OnSpeech(strInfo) ?? false;

    /// <summary>Reports that the role is ready in its scene.</summary>
    public static bool ClientReady() => Requester?.OnReady() ?? false;

    /// <summary>Adds a value to a list of arguments. Values that a list can't hold, such as enumerations, are left out.</summary>
    public static void AddObjectArgs(ref ValueList args, ref object o)
    {
        switch (o)
        {
            case bool value: args.AddBool(value); break;
            case int value: args.AddInt32(value); break;
            case long value: args.AddInt64(value); break;
            case float value: args.AddFloat(value); break;
            case double value: args.AddDouble(value); break;
            case string value: args.AddString(value); break;
            case WideStr value: args.AddWideStr(value.Content); break;
            case ObjectID value: args.AddObject(value); break;
            case byte[] value: args.AddUserData(value); break;
            case ValueList values: args.Copy(values); break;
        }
    }
}
