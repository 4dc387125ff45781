/*
 * Turns the game's calls into client messages for the core's main connection. Most methods fill a
 * message object, let fxVerify compute a verification block where the message carries one, and
 * return the result of SendMainMessage. OnCustom takes another path: it writes typed arguments
 * into a byte buffer behind a gap, WriteCustomHeader fills the gap, and the bytes go to the main
 * net directly. The verification buffer, the custom buffer and the heartbeat, tracert and move
 * messages are shared between calls, so calls must not overlap.
 */
using System.Buffers.Binary;
using System.Globalization;
using System.Text;
using Orrin.Framework.Events;
using Orrin.Framework.Net.Log;
using Orrin.Framework.Net.Messages;
using Orrin.Framework.Objects;
using Orrin.Framework.Values;

namespace Orrin.Framework.Net;

/// <summary>Builds and sends the client's messages on the main connection. Most methods return whether their message was sent.</summary>
public class Requester
{
    private const int VerifySize = 16;
    /// <summary>
    /// The message id, the verification block, the serial and the argument count: 1 + 16 + 4 + 2 =
    /// 23 bytes, so the arguments start at offset 23.
    /// </summary>
    private const int CustomHeaderSize = 1 + VerifySize + sizeof(int) + sizeof(ushort);

    /// <summary>
    /// The login types are sent as LoginType, so their values belong to the protocol.
    /// </summary>
    private const int LoginByPassword = 1;
    private const int LoginByText = 2;
    private const int LoginByShield = 4;
    private const int LoginByReconnect = 100;

    /// <summary>The protocol version of logins that don't ask the verification library for it.</summary>
    private const int FixedVersion = 768;

    private readonly IGameCore _core;
    private readonly MessageClientHeartbeat _heartbeat = new();
    private readonly MessageClientTracert _tracert = new();
    /// <summary>
    /// Shared by OnRequestMove and OnStopMove, which tell their uses apart by IsStop.
    /// </summary>
    private readonly MessageClientRequestMove _move = new();
    /// <summary>
    /// Messages are given this array itself, so one that carries it must be written out before the
    /// next ClearVerifyBuffer.
    /// </summary>
    private readonly byte[] _btVerifyBuffer = new byte[VerifySize];
    private byte[] _btCustomBuffer = new byte[1024];
    /// <summary>
    /// One counter for both OnSelectTarget and OnCustom. It advances even when the send then fails.
    /// </summary>
    private int _nMsgIndex;
    private uint _uTracertSerial;

    public Requester(IGameCore core)
    {
        _core = core;
        // Heartbeat events drive OnNetBeat from here on, so callers needn't send heartbeats
        // themselves.
        Events<SysEventNetHeartbeat>.AddListener(OnNetBeat);
    }

    /// <summary>Called with the name of the role that the player chooses or creates, before the request is sent.</summary>
    public static Action<GlobalClineMsgId, string>? RoleRequested { get; set; }

    public bool OnVerify() => _core.SendMainMessage(new MessageClientGetVerify());

    /// <summary>Answers the server's encode message.</summary>
    public bool OnRetEncode()
    {
        // The block must be in the buffer before the message is sent. Missing key info goes out as
        // an empty array.
        fxVerify.GetRetEncodeVerify(ClearVerifyBuffer());
        return _core.SendMainMessage(new MessageClientRetEncode
        {
            Info = fxVerify.Keys.Info ?? [],
            Address = fxVerify.Keys.Address,
            Verify = _btVerifyBuffer,
        });
    }

    public bool OnLogin(string account, string password, string loginString, string device_uid, int platform)
        => OnLogin(fxVerify.GetVersion(), LoginByPassword, account, password, loginString, device_uid, platform);

    /// <summary>
    /// The password is sent empty, and the login string takes its place.
    /// </summary>
    public bool OnLoginByString(string account, string login_string, string device_uid, int platform)
        => OnLogin(fxVerify.GetVersion(), LoginByText, account, "", login_string, device_uid, platform);

    /// <summary>
    /// A null argument gives false and sends nothing; empty strings are accepted.
    /// </summary>
    public bool OnLoginByShield(string? account, string? password, string? login_string, string? device_uid, int platform)
        => account != null && password != null && login_string != null && device_uid != null
        && OnLogin(FixedVersion, LoginByShield, account, password, login_string, device_uid, platform);

    /// <summary>Logs in and continues with a role.</summary>
    public bool OnLoginReconnect(string? account, string? password, string? validate_string, string? device_uid, int platform,
        int in_stub, string? strRoleName, string? strRoleInfo)
        => account != null && password != null && validate_string != null && device_uid != null
        && OnLogin(fxVerify.GetVersion(), LoginByReconnect, account, password, validate_string, device_uid, platform,
            strRoleName ?? "", strRoleInfo ?? "", in_stub != 0 ? 1 : 0);

    /// <summary>Logs in with the caller's own verification block.</summary>
    public bool OnLoginVerify(string account, string password, string verify, string device_uid, int platform)
        => OnLogin(FixedVersion, LoginByPassword, account, password, "0", device_uid, platform, verfiy: verify);

    /// <summary>
    /// All login variants end here. When verfiy is given, its UTF-8 bytes are sent in place of the
    /// block from fxVerify. A table that has no digest yet is reported with an empty string.
    /// </summary>
    public bool OnLogin(int version, int nLoginType, string account, string password, string loginString, string device_uid, int platform,
        string roleName = "", string roleInfo = "", int nLocal = 0, string? verfiy = null)
    {
        fxVerify.GetLoginVerify(ClearVerifyBuffer());
        return _core.SendMainMessage(new MessageClientLogin
        {
            Version = version,
            Verify = verfiy == null ? _btVerifyBuffer : Encoding.UTF8.GetBytes(verfiy),
            Account = account,
            Password = password,
            LoginString = loginString,
            LoginType = nLoginType,
            Local = nLocal,
            Device = device_uid,
            PropMD5 = PropertyTables.Instance.GetMd5() ?? "",
            TableMd5 = RecordTables.Instance.GetMd5() ?? "",
            RoleName = roleName,
            SceneInfo = roleInfo,
            Platform = platform,
        });
    }

    public bool OnGetWorldInfo(int type, string? strInfo)
        => _core.SendMainMessage(new MessageClientGetWorldInfo { InfoType = type, Content = strInfo });

    public bool OnChooseRole(string role_name)
    {
        RoleRequested?.Invoke(GlobalClineMsgId.CLIENT_CHOOSE_ROLE, role_name);
        // Computed from the role name, so it must be the same name that the message carries.
        fxVerify.GetChooseRoleVerify(role_name, ClearVerifyBuffer());
        return _core.SendMainMessage(new MessageClientChooseRole { RoleName = role_name, Verify = _btVerifyBuffer });
    }

    /// <summary>
    /// Reports the name to RoleRequested, which the overload with a level doesn't do.
    /// </summary>
    public bool OnCreateRole(int nIndex, string strRoleName, int nJob, int nSex, int nCamp)
    {
        RoleRequested?.Invoke(GlobalClineMsgId.CLIENT_CREATE_ROLE, strRoleName);
        return _core.SendMainMessage(new MessageClientCreateRole
        {
            Index = nIndex,
            RoleName = strRoleName,
            Job = nJob,
            Sex = nSex,
            Camp = nCamp,
        });
    }

    /// <summary>Creates a role of a given level, for automatic players.</summary>
    public bool OnCreateRole(int nIndex, string strRoleName, int nJob, int nSex, int nCamp, int lv)
        => _core.SendMainMessage(new MessageClientCreateRobotRole
        {
            Index = nIndex,
            RoleName = strRoleName,
            Job = nJob,
            Sex = nSex,
            Camp = nCamp,
            Lv = lv,
        });

    public bool OnDeleteRole(string role_name) => _core.SendMainMessage(new MessageClientDeleteRole { RoleName = role_name });

    public bool ReviveRole(string role_name) => _core.SendMainMessage(new MessageClientReliveRole { RoleName = role_name });

    public bool OnReady() => _core.SendMainMessage(new MessageClientReady());

    public bool OnSpeech(string info) => _core.SendMainMessage(new MessageClientSpeech { Content = info });

    public bool OnRequestMove(int nModel, float fsrcX, float fsrcZ, float fReqX, float fReqZ, float fHeight, float fSpeed, int fastType)
    {
        // Must be reset, because the shared message may last have been used for a stop.
        _move.IsStop = false;
        _move.Model = nModel;
        _move.SrcX = fsrcX;
        _move.SrcZ = fsrcZ;
        _move.DestX = fReqX;
        _move.DestZ = fReqZ;
        _move.Height = fHeight;
        _move.Speed = fSpeed;
        _move.fastType = fastType;
        return _core.SendMainMessage(_move);
    }

    /// <summary>
    /// A stop travels in the fields of a move: the position's x, y and z go into SrcX, SrcZ and
    /// DestX, and the orientation into DestZ. Don't read those fields by their names while IsStop
    /// is set.
    /// </summary>
    public bool OnStopMove(float fReqX, float fReqY, float fReqZ, float fOri)
    {
        _move.IsStop = true;
        _move.Model = 0;
        _move.SrcX = fReqX;
        _move.SrcZ = fReqY;
        _move.DestX = fReqZ;
        _move.DestZ = fOri;
        return _core.SendMainMessage(_move);
    }

    /// <summary>Selects a function of an object, which is given by its identity.</summary>
    public bool OnSelectTarget(string object_ident, int func_id)
    {
        ObjectID target = ObjectID.FromString(object_ident);
        // Taken once and used twice: the verification block is computed from the same index that
        // the message carries.
        int index = _nMsgIndex++;
        fxVerify.GetSelectVerify(func_id, target.M_nSerial, index, target.M_nIdent, ClearVerifyBuffer());
        return _core.SendMainMessage(new MessageClientSelectTarget
        {
            Verify = _btVerifyBuffer,
            Index = index,
            Target = target,
            FuncID = func_id,
        });
    }

    public bool OnHeatBeat() => _core.SendMainMessage(_heartbeat);

    public bool OnTracert(uint uType)
    {
        // Runs from 0 to 999: the first message has serial 1, and 999 is followed by 0.
        _uTracertSerial = (_uTracertSerial + 1) % 1000;
        _tracert.Timestamp = MessageClientTracert.Clock;
        _tracert.TraceType = uType;
        _tracert.Serial = _uTracertSerial;
        return _core.SendMainMessage(_tracert);
    }

    public void OnNetBeat(SysEventNetHeartbeat beat)
    {
        // Type 2 sends a tracert, type 1 a heartbeat; other types are ignored.
        if (beat.HeartType == 2)
            OnTracert(0);
        else if (beat.HeartType == 1)
            OnHeatBeat();
    }

    /// <summary>
    /// Sends a game feature's request to its counterpart on the server. An argument is an int, long, float, double, string,
    /// <see cref="WideStr"/> or <see cref="ObjectID"/>, or a <see cref="ValueList"/>, whose values are sent one by one. Bools and
    /// enumerations are sent as integers. Any other type throws, and nothing is sent.
    /// </summary>
    public bool OnCustom(int nMSG, params object[] objects)
    {
        // Checked first, so that without a connection nothing is written and no serial is used up.
        if (_core.GetMainNet() is not { } net)
            return false;

        // The arguments are written first, behind a gap for the header, because the header needs
        // their count and a block computed from their bytes.
        StoreArchive ar = StoreArchive.Load(_btCustomBuffer, CustomHeaderSize, _btCustomBuffer.Length);
        // The message number goes out as the first argument and is counted: OnCustom(7, "a", 2L)
        // has a count of 3.
        int count = StoreObjectArg(ar, nMSG);
        foreach (object argument in objects)
            count += StoreObjectArg(ar, argument);

        // The archive may have moved to another array while it was written, so its current one is
        // taken and kept for later calls.
        _btCustomBuffer = ar.GetData();
        // Includes the header. OnCustom(7) alone gives 23 bytes of header, 1 of type and 4 of
        // value, 28 in all.
        int size = ar.GetOffset();
        WriteCustomHeader(_btCustomBuffer, count, size);
        if (!net.Send(_btCustomBuffer, 0, size))
            return false;

        if (PacketLog.IsOn)
            PacketLog.SentCustom(nMSG, objects);
        return true;
    }

    /// <summary>Writes an argument of a custom message with its type. Returns the number of values that it counts for.</summary>
    public static int StoreObjectArg(StoreArchive ar, object o)
    {
        switch (o)
        {
            // Converted and stored through the int case, so the type sent is VT_INT32. An
            // enumeration value outside the range of int throws.
            case Enum or bool:
                return StoreObjectArg(ar, Convert.ToInt32(o, CultureInfo.InvariantCulture));
            case int value:
                ar.WriteUInt8((uint)VarType.VT_INT32);
                ar.WriteInt32(value);
                return 1;
            case long value:
                ar.WriteUInt8((uint)VarType.VT_INT64);
                ar.WriteInt64(value);
                return 1;
            case float value:
                ar.WriteUInt8((uint)VarType.VT_F32);
                ar.WriteFloat(value);
                return 1;
            case double value:
                ar.WriteUInt8((uint)VarType.VT_F64);
                ar.WriteDouble(value);
                return 1;
            case string value:
                ar.WriteUInt8((uint)VarType.VT_STRING);
                ar.WriteString(value);
                return 1;
            // Plain strings go out as VT_STRING, so text that the server expects as wide must be
            // wrapped in WideStr.
            case WideStr value:
                ar.WriteUInt8((uint)VarType.VT_WIDESTR);
                ar.WriteWideStr(value.Content);
                return 1;
            case ObjectID value:
                ar.WriteUInt8((uint)VarType.VT_OBJECT);
                ar.WriteObject(value);
                return 1;
            case ValueList values:
                // A list leaves no trace of its own: a list of three values counts as three
                // arguments, an empty one as none.
                StoreVarListWithoutNum(ar, values);
                return values.GetCount();
            default:
                // What is already in the buffer doesn't matter: the next OnCustom starts again
                // behind the header, and no serial has been taken yet.
                throw new ArgumentException($"No message can hold a {o.GetType().Name}.", nameof(o));
        }
    }

    /// <summary>Writes the values of a list with their types. Throws for a type that can't be sent.</summary>
    public static bool StoreVarListWithoutNum(StoreArchive ar, ValueList args)
    {
        for (int i = 0; i < args.GetCount(); i++)
        {
            VarType type = args.GetType(i);
            // Each value has its type in front, but the list has no length, so the caller must add
            // GetCount to the message's count. A bool keeps the type VT_BOOL here and is written
            // as an int of 1 or 0.
            ar.WriteUInt8((uint)type);
            _ = type switch
            {
                VarType.VT_BOOL => ar.WriteInt32(args.GetBool(i) ? 1 : 0),
                VarType.VT_INT32 => ar.WriteInt32(args.GetInt32(i)),
                VarType.VT_INT64 => ar.WriteInt64(args.GetInt64(i)),
                VarType.VT_F32 => ar.WriteFloat(args.GetFloat(i)),
                VarType.VT_F64 => ar.WriteDouble(args.GetDouble(i)),
                VarType.VT_STRING => ar.WriteString(args.GetString(i)),
                VarType.VT_WIDESTR => ar.WriteWideStr(args.GetWideStr(i)),
                VarType.VT_OBJECT => ar.WriteObject(args.GetObject(i)),
                _ => throw new InvalidCastException("var type not support when store data"),
            };
        }
        // Failure is reported by an exception, so the result is true whenever the method returns.
        return true;
    }

    /// <summary>
    /// Fills the gap that OnCustom left: id at offset 0, block at 1 to 16, serial at 17 to 20,
    /// argument count at 21 and 22, both numbers little-endian. It must run after the last argument
    /// is written and before the send.
    /// </summary>
    private void WriteCustomHeader(byte[] message, int argCount, int size)
    {
        int serial = _nMsgIndex++;
        // The block is computed from the serial, the count and the argument bytes without the
        // header, so none of them may change afterwards.
        fxVerify.GetCustomVerify(serial, argCount, message.AsSpan(CustomHeaderSize, size - CustomHeaderSize), ClearVerifyBuffer());

        message[0] = (byte)GlobalClineMsgId.CLIENT_CUSTOM;
        _btVerifyBuffer.CopyTo(message, 1);
        BinaryPrimitives.WriteInt32LittleEndian(message.AsSpan(1 + VerifySize), serial);
        BinaryPrimitives.WriteUInt16LittleEndian(message.AsSpan(1 + VerifySize + sizeof(int)), (ushort)argCount);
    }

    /// <summary>
    /// Returns the shared array itself and not a copy. It is zeroed so that bytes which fxVerify
    /// doesn't set can't be left over from an earlier message.
    /// </summary>
    private byte[] ClearVerifyBuffer()
    {
        Array.Clear(_btVerifyBuffer);
        return _btVerifyBuffer;
    }
}
