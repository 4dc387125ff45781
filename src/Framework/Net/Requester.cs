using System.Buffers.Binary;
using System.Globalization;
using System.Text;
using Orrin.Framework.Events;
using Orrin.Framework.Net.Log;
using Orrin.Framework.Net.Messages;
using Orrin.Framework.Objects;
using Orrin.Framework.Values;

namespace Orrin.Framework.Net;

/// <summary>Builds and sends what the client says on the main connection. Everything answers whether it was sent.</summary>
public class Requester
{
    private const int VerifySize = 16;
    private const int CustomHeadSize = 1 + VerifySize + sizeof(int) + sizeof(ushort);

    private const int LoginByPassword = 1;
    private const int LoginByText = 2;
    private const int LoginByShield = 4;
    private const int LoginAgain = 100;

    /// <summary>The version of logins that don't ask the verification library.</summary>
    private const int FixedVersion = 768;

    private readonly IGameCore m_core;
    private readonly MessageClientHeartbeat m_heartbeat = new();
    private readonly MessageClientTracert m_tracert = new();
    private readonly MessageClientRequestMove m_move = new();
    private readonly byte[] m_btVerifyBuffer = new byte[VerifySize];
    private byte[] m_btCustomBuffer = new byte[1024];
    private int m_nMsgIndex;
    private uint m_uTracertSerial;

    public Requester(IGameCore core)
    {
        m_core = core;
        Events<SysEventNetHeartbeat>.AddListener(OnNetBeat);
    }

    /// <summary>Told when a role is about to be chosen or created, with its name.</summary>
    public static Action<GlobalClineMsgId, string>? RoleRequested { get; set; }

    public bool OnVerify() => m_core.SendMainMessage(new MessageClientGetVerify());

    /// <summary>Answers the server's encode message.</summary>
    public bool OnRetEncode()
    {
        fxVerify.GetRetEncodeVerify(EmptyVerify());
        return m_core.SendMainMessage(new MessageClientRetEncode
        {
            Info = fxVerify.Keys.Info ?? [],
            Address = fxVerify.Keys.Address,
            Verify = m_btVerifyBuffer,
        });
    }

    public bool OnLogin(string account, string password, string loginString, string device_uid, int platform)
        => OnLogin(fxVerify.GetVersion(), LoginByPassword, account, password, loginString, device_uid, platform);

    public bool OnLoginByString(string account, string login_string, string device_uid, int platform)
        => OnLogin(fxVerify.GetVersion(), LoginByText, account, "", login_string, device_uid, platform);

    public bool OnLoginByShield(string? account, string? password, string? login_string, string? device_uid, int platform)
        => account != null && password != null && login_string != null && device_uid != null
        && OnLogin(FixedVersion, LoginByShield, account, password, login_string, device_uid, platform);

    /// <summary>Goes on with a role after the connection was lost.</summary>
    public bool OnLoginReconnect(string? account, string? password, string? validate_string, string? device_uid, int platform,
        int in_stub, string? strRoleName, string? strRoleInfo)
        => account != null && password != null && validate_string != null && device_uid != null
        && OnLogin(fxVerify.GetVersion(), LoginAgain, account, password, validate_string, device_uid, platform,
            strRoleName ?? "", strRoleInfo ?? "", in_stub != 0 ? 1 : 0);

    /// <summary>Logs in with a proof that the caller brings.</summary>
    public bool OnLoginVerify(string account, string password, string verify, string device_uid, int platform)
        => OnLogin(FixedVersion, LoginByPassword, account, password, "0", device_uid, platform, verfiy: verify);

    public bool OnLogin(int version, int nLoginType, string account, string password, string loginString, string device_uid, int platform,
        string roleName = "", string roleInfo = "", int nLocal = 0, string? verfiy = null)
    {
        fxVerify.GetLoginVerify(EmptyVerify());
        return m_core.SendMainMessage(new MessageClientLogin
        {
            Version = version,
            Verify = verfiy == null ? m_btVerifyBuffer : Encoding.UTF8.GetBytes(verfiy),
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
        => m_core.SendMainMessage(new MessageClientGetWorldInfo { InfoType = type, Content = strInfo });

    public bool OnChooseRole(string role_name)
    {
        RoleRequested?.Invoke(GlobalClineMsgId.CLIENT_CHOOSE_ROLE, role_name);
        fxVerify.GetChooseRoleVerify(role_name, EmptyVerify());
        return m_core.SendMainMessage(new MessageClientChooseRole { RoleName = role_name, Verify = m_btVerifyBuffer });
    }

    public bool OnCreateRole(int nIndex, string strRoleName, int nJob, int nSex, int nCamp)
    {
        RoleRequested?.Invoke(GlobalClineMsgId.CLIENT_CREATE_ROLE, strRoleName);
        return m_core.SendMainMessage(new MessageClientCreateRole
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
        => m_core.SendMainMessage(new MessageClientCreateRobotRole
        {
            Index = nIndex,
            RoleName = strRoleName,
            Job = nJob,
            Sex = nSex,
            Camp = nCamp,
            Lv = lv,
        });

    public bool OnDeleteRole(string role_name) => m_core.SendMainMessage(new MessageClientDeleteRole { RoleName = role_name });

    public bool ReviveRole(string role_name) => m_core.SendMainMessage(new MessageClientReliveRole { RoleName = role_name });

    public bool OnReady() => m_core.SendMainMessage(new MessageClientReady());

    public bool OnSpeech(string info) => m_core.SendMainMessage(new MessageClientSpeech { Content = info });

    public bool OnRequestMove(int nModel, float fsrcX, float fsrcZ, float fReqX, float fReqZ, float fHeight, float fSpeed, int fastType)
    {
        m_move.IsStop = false;
        m_move.Model = nModel;
        m_move.SrcX = fsrcX;
        m_move.SrcZ = fsrcZ;
        m_move.DestX = fReqX;
        m_move.DestZ = fReqZ;
        m_move.Height = fHeight;
        m_move.Speed = fSpeed;
        m_move.fastType = fastType;
        return m_core.SendMainMessage(m_move);
    }

    public bool OnStopMove(float fReqX, float fReqY, float fReqZ, float fOri)
    {
        m_move.IsStop = true;
        m_move.Model = 0;
        m_move.SrcX = fReqX;
        m_move.SrcZ = fReqY;
        m_move.DestX = fReqZ;
        m_move.DestZ = fOri;
        return m_core.SendMainMessage(m_move);
    }

    /// <summary>Asks a function of an object, which is given by the text of its identity.</summary>
    public bool OnSelectTarget(string object_ident, int func_id)
    {
        ObjectID target = ObjectID.FromString(object_ident);
        int index = m_nMsgIndex++;
        fxVerify.GetSelectVerify(func_id, target.M_nSerial, index, target.M_nIdent, EmptyVerify());
        return m_core.SendMainMessage(new MessageClientSelectTarget
        {
            Verify = m_btVerifyBuffer,
            Index = index,
            Target = target,
            FuncID = func_id,
        });
    }

    public bool OnHeatBeat() => m_core.SendMainMessage(m_heartbeat);

    public bool OnTracert(uint uType)
    {
        m_uTracertSerial = (m_uTracertSerial + 1) % 1000;
        m_tracert.Timestamp = MessageClientTracert.Clock;
        m_tracert.TraceType = uType;
        m_tracert.Serial = m_uTracertSerial;
        return m_core.SendMainMessage(m_tracert);
    }

    public void OnNetBeat(SysEventNetHeartbeat beat)
    {
        if (beat.HeartType == 2)
            OnTracert(0);
        else if (beat.HeartType == 1)
            OnHeatBeat();
    }

    /// <summary>
    /// Sends what a game feature asks of its counterpart on the server. An argument is an int, long, float, double, string,
    /// <see cref="WideStr"/> or <see cref="ObjectID"/>, or a <see cref="ValueList"/>, whose values go one by one. Bools and enumerations go
    /// as whole numbers. Anything else is the caller's error: it raises one, and nothing is sent.
    /// </summary>
    public bool OnCustom(int nMSG, params object[] objects)
    {
        if (m_core.GetMainNet() is not { } net)
            return false;

        StoreArchive ar = StoreArchive.Load(m_btCustomBuffer, CustomHeadSize, m_btCustomBuffer.Length);
        int count = StoreObjectArg(ar, nMSG);
        foreach (object argument in objects)
            count += StoreObjectArg(ar, argument);

        m_btCustomBuffer = ar.GetData();
        int size = ar.GetOffset();
        WriteCustomHead(m_btCustomBuffer, count, size);
        if (!net.Send(m_btCustomBuffer, 0, size))
            return false;

        if (PacketLog.IsOn)
            PacketLog.SentCustom(nMSG, objects);
        return true;
    }

    /// <summary>Writes an argument of a custom message with its kind, and answers for how many values it counts.</summary>
    public static int StoreObjectArg(StoreArchive ar, object o)
    {
        switch (o)
        {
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
            case WideStr value:
                ar.WriteUInt8((uint)VarType.VT_WIDESTR);
                ar.WriteWideStr(value.Content);
                return 1;
            case ObjectID value:
                ar.WriteUInt8((uint)VarType.VT_OBJECT);
                ar.WriteObject(value);
                return 1;
            case ValueList values:
                StoreVarListWithoutNum(ar, values);
                return values.GetCount();
            default:
                throw new ArgumentException($"No message can hold a {o.GetType().Name}.", nameof(o));
        }
    }

    /// <summary>Writes the values of a list with their kinds. A kind that can't be sent is the caller's error, and raises one.</summary>
    public static bool StoreVarListWithoutNum(StoreArchive ar, ValueList args)
    {
        for (int i = 0; i < args.GetCount(); i++)
        {
            VarType type = args.GetType(i);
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
        return true;
    }

    private void WriteCustomHead(byte[] message, int argCount, int size)
    {
        int serial = m_nMsgIndex++;
        fxVerify.GetCustomVerify(serial, argCount, message.AsSpan(CustomHeadSize, size - CustomHeadSize), EmptyVerify());

        message[0] = (byte)GlobalClineMsgId.CLIENT_CUSTOM;
        m_btVerifyBuffer.CopyTo(message, 1);
        BinaryPrimitives.WriteInt32LittleEndian(message.AsSpan(1 + VerifySize), serial);
        BinaryPrimitives.WriteUInt16LittleEndian(message.AsSpan(1 + VerifySize + sizeof(int)), (ushort)argCount);
    }

    private byte[] EmptyVerify()
    {
        Array.Clear(m_btVerifyBuffer);
        return m_btVerifyBuffer;
    }
}
