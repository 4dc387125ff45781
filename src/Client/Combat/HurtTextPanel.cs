using System.Numerics;
using System.Text;
using Orrin.Client.Presentation;
using Orrin.Client.Resources;
using Orrin.Client.Role;
using Orrin.Client.Units;
using Orrin.Engine.Drawing;
using Orrin.Framework.Tools.Maths;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Combat;

/// <summary>Shows damage and healing as numbers at the bodies. If many appear at once, they are spread over several frames.</summary>
public sealed class HurtTextPanel : PanelLogic
{
    private const int MostCached = 20;
    private const float OverHead = 50;

    /// <summary>
    /// The most numbers that can wait. In large battles there are more than can be shown, and they would appear minutes late. When this
    /// many are waiting, only those at the player's role are added. Healing and the damage of buffs, which everybody has, may only take
    /// half of the places.
    /// </summary>
    private const int MostWaiting = 60;

    /// <summary>
    /// The distance up to which numbers are shown. They have the same size everywhere, so far away nobody could tell to whom they belong.
    /// </summary>
    private const float Sight = 40;

    /// <summary>The templates in the layout. Each has a pool with the same name.</summary>
    private const string Hurt = "HurtText", Pet = "HurtText_xiashu", Great = "HurtText_VA", Heal = "HurtText_ADD",
        Miss = "HurtText_Miss", Self = "_Self";

    private static readonly string[] s_templates = [Hurt, Hurt + Self, Pet, Great, Great + Self, Heal, Heal + Self, Miss, Miss + Self];

    private static readonly Dictionary<string, string> s_pools = s_templates.ToDictionary(
        static template => template,
        static template => template == Pet
            ? PoolManagerUtils.PoolKey.Prefab_HeadInfoHurt_XiaShu
            : PoolManagerUtils.PoolKey.Prefab_HeadInfoHurt + template[Hurt.Length..]);

    private readonly StringBuilder _sb = new();
    private readonly Dictionary<(string Type, char Sign), string> _signs = [];
    private readonly WorkerMachine<HurtInfo> _hurtMachine = new();
    private readonly TPoolEx<HurtInfo> _cacheQue = new(new TPoolFactory<HurtInfo>(), MostCached, 0);
    private readonly List<HurtInfoItem> _latest = [];
    private readonly WorkerMachine<HurtInfo>.WorkCallback _show;
    private Camera? _camera;
    private Canvas? _canvas;

    public HurtTextPanel() => _show = ShowHurtInfo;

    /// <summary>A number that waits or shows.</summary>
    private sealed class HurtInfo : IReleaseAble
    {
        public string hurt = "";
        public EHIT_TYPE damageType;
        public CGameObject? go;

        public void Release() => go = null;
    }

    /// <param name="damageType">A value of MessageDefine.EHIT_TYPE.</param>
    public void AddHurtInfo(string hurt, int damageType, CGameObject go)
    {
        int most = (EHIT_TYPE)damageType is EHIT_TYPE.BUFF_HIT_DECHP or EHIT_TYPE.PHY_HIT_TYPE_ADDHP ? MostWaiting / 2 : MostWaiting;
        if (ObjectManager.mRole is not { Dead: false } role || !MathUtils.Distance2DLessEqual(go.Position, role.Position, Sight)
            || (_hurtMachine.Waiting >= most && go != role))
            return;
        var info = _cacheQue.Create();
        (info.hurt, info.damageType, info.go) = (hurt, (EHIT_TYPE)damageType, go);
        _hurtMachine.AddTask(info, _show);
    }

    /// <summary>Writes a text in a style that has its own signs for digits and letters.</summary>
    public string TranslateHurtText(string s, string type)
    {
        _sb.Clear();
        foreach (char sign in s)
        {
            if (!_signs.TryGetValue((type, sign), out string? drawn))
                _signs[(type, sign)] = drawn = Translate(type + sign, $"{sign}");
            _sb.Append(drawn);
        }

        return _sb.Equals(s) ? s : _sb.ToString();
    }

    private static string Translate(string key, string usual) => TextManager.GetString(key) is var drawn && drawn == key ? usual : drawn;

    protected override void OnInit()
    {
        _canvas = Node.GetComponent<Canvas>();
        foreach (string template in s_templates)
            UIManager.CreateUIPrefabPool<HurtInfoItem>(PoolOf(template), Need(template));
        SystemSetting.imageQualityCallback.Add(this, _ => UpdateEffectQuality());
        UpdateEffectQuality();
    }

    protected override void OnLateFrame() => _hurtMachine.UpdateWork();

    protected override void OnDestroyed()
    {
        _hurtMachine.Release();
        _latest.Clear();
        foreach (string template in s_templates)
            PoolManagerUtils.DestoryPools(PoolOf(template));
        base.OnDestroyed();
    }

    private static string PoolOf(string template) => s_pools[template];

    private void UpdateEffectQuality() => _hurtMachine.Init(Math.Max(SystemSetting.maxHurtNumPerFrame, 1));

    private void ShowHurtInfo(params object?[] args)
    {
        if (args[0] is not HurtInfo info)
            return;
        if (info.go?.headpoint.OrNull() is { } head && Camera is { } camera && _canvas != null)
        {
            var place = HeadInfoItem.GetCGameObjPosOnCanvas(head, camera, _canvas, default);
            Open(info, new Vector2(place.X, place.Y + OverHead));
        }

        _cacheQue.Destory(info);
    }

    [LiveResult]
    private Camera? Camera
    {
        get
        {
            if (_camera == null)
                _camera = World.FindByTag("MainCamera")?.GetComponent<Camera>();
            return _camera.OrNull();
        }
    }

    private void Open(HurtInfo info, Vector2 place)
    {
        // Small numbers of the same blow are added up.
        bool addsUp = info.damageType is EHIT_TYPE.PHY_HIT_TYPE_NORMAL or EHIT_TYPE.BUFF_HIT_DECHP && int.TryParse(info.hurt, out _);
        _latest.RemoveAll(static shown => shown == null || !shown.TakesMore);
        if (addsUp && _latest.Find(shown => shown.Owner == info.go).OrNull() is { } latest)
        {
            info.hurt = $"{latest.Amount += int.Parse(info.hurt)}";
            latest.Write(LookOf(info).Text);
            return;
        }

        var (template, text) = LookOf(info);
        if (PoolManagerUtils.PopPrefab(PoolOf(template)).OrNull() is not { } number)
            return;
        number.SetParent(Need(info.damageType == EHIT_TYPE.PHY_HIT_TYPE_VA ? "HigherContent" : "LowerContent"), keepWorldPlacement: false);
        var item = number.GetOrAddComponent<HurtInfoItem>();
        item.Open(text, place, PoolOf(template));
        (item.Owner, item.Amount) = addsUp ? (info.go, int.Parse(info.hurt)) : (null, 0);
        if (addsUp)
            _latest.Add(item);
    }

    private (string Template, string Text) LookOf(HurtInfo info)
    {
        bool isPet = CNpcObject.bObjIsPet(info.go);
        bool isOwn = info.go is CRoleObject;
        return info.damageType switch
        {
            EHIT_TYPE.PHY_HIT_TYPE_MISS => (isOwn ? Miss + Self : Miss, TextManager.GetString("PlayerHeadPanel_MISS")),
            EHIT_TYPE.PHY_HIT_TYPE_DODGE => (isOwn ? Miss + Self : Miss, TextManager.GetString("PlayerHeadPanel_DODGE")),
            EHIT_TYPE.PHY_HIT_TYPE_GAINT => (isOwn ? Miss + Self : Miss, TextManager.GetString("PlayerHeadPanel_GAINT")),
            EHIT_TYPE.PHY_HIT_TYPE_VA or EHIT_TYPE.PHY_HIT_TYPE_NORMAL or EHIT_TYPE.BUFF_HIT_DECHP when isPet =>
                (Pet, TranslateHurtText(info.hurt, "PlayerHeadPanel_xiashu_")),
            EHIT_TYPE.PHY_HIT_TYPE_VA when isOwn =>
                (Great + Self, TextManager.GetString("T") + TranslateHurtText("-" + info.hurt, "PlayerHeadPanel_VA_Self_")),
            EHIT_TYPE.PHY_HIT_TYPE_VA => (Great, TextManager.GetString("T") + TranslateHurtText(info.hurt, "PlayerHeadPanel_VA_")),
            EHIT_TYPE.PHY_HIT_TYPE_NORMAL or EHIT_TYPE.BUFF_HIT_DECHP when isOwn =>
                (Hurt + Self, TranslateHurtText("-" + info.hurt, "PlayerHeadPanel_NORMAL_Self_")),
            EHIT_TYPE.PHY_HIT_TYPE_NORMAL or EHIT_TYPE.BUFF_HIT_DECHP => (Hurt, TranslateHurtText(info.hurt, "PlayerHeadPanel_NORMAL_")),
            EHIT_TYPE.PHY_HIT_TYPE_ADDHP => (isOwn ? Heal + Self : Heal, TranslateHurtText("+" + info.hurt, "PlayerHeadPanel_ADD_")),
            _ => (Hurt, info.hurt),
        };
    }
}
