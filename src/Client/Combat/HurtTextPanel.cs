/*
 * Queues the numbers for damage and healing and shows them above the objects' heads. AddHurtInfo
 * filters and stores a request, OnLateFrame lets the queue run a limited number of them, and
 * ShowHurtInfo then works out the position and passes on to ShowNumber. That either adds the
 * amount to a recent number of the same object or takes a HurtInfoItem from the pool of the
 * template that FindStyle chose. OnInit must have created the pools before a number can be shown,
 * and the items return themselves to them.
 */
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

/// <summary>
/// Shows damage and healing as numbers above the objects. If there are many at once, they are spread over several frames.
/// </summary>
public sealed class HurtTextPanel : PanelLogic
{
    private const int MaxPooledInfos = 20;
    private const float HeadOffset = 50;

    /// <summary>
    /// The maximum of pending numbers. Large battles have more than can be shown, and they would appear minutes late. For healing and
    /// damage by buffs, which are frequent, the maximum is half of this. The numbers of the player's role aren't limited.
    /// </summary>
    private const int MaxPending = 60;

    /// <summary>
    /// Numbers that are farther away aren't shown. They have the same size at any distance, so it would be unclear to whom they belong.
    /// </summary>
    private const float MaxDistance = 40;

    /// <summary>The templates in the layout. The names of those for the player's role end with <see cref="Self"/>.</summary>
    private const string Hurt = "HurtText", Pet = "HurtText_xiashu", Critical = "HurtText_VA", Heal = "HurtText_ADD",
        Miss = "HurtText_Miss", Self = "_Self";

    private static readonly string[] s_templates =
        [Hurt, Hurt + Self, Pet, Critical, Critical + Self, Heal, Heal + Self, Miss, Miss + Self];

    /// <summary>
    /// Maps each template to its pool key by adding what follows "HurtText" to the common key, so
    /// "HurtText_VA_Self" adds "_VA_Self" and the plain template adds nothing. HurtInfoItem.Open
    /// looks for "ADD" and "Miss" in this key to decide whether a number rises, so renaming a
    /// template can change its motion.
    /// </summary>
    private static readonly Dictionary<string, string> s_pools = s_templates.ToDictionary(
        static template => template,
        static template => template == Pet
            ? PoolManagerUtils.PoolKey.Prefab_HeadInfoHurt_XiaShu
            : PoolManagerUtils.PoolKey.Prefab_HeadInfoHurt + template[Hurt.Length..]);

    private readonly StringBuilder _sb = new();
    /// <summary>
    /// Filled by TranslateHurtText on first use. A character without a style is stored too, as
    /// itself, so it isn't looked up again.
    /// </summary>
    private readonly Dictionary<(string Type, char Character), string> _styledCharacters = [];
    private readonly WorkerMachine<HurtInfo> _pending = new();
    private readonly TPoolEx<HurtInfo> _infoPool = new(new TPoolFactory<HurtInfo>(), MaxPooledInfos, 0);
    private readonly List<HurtInfoItem> _mergeableItems = [];
    /// <summary>
    /// Kept in a field so that queuing a number doesn't create a new delegate.
    /// </summary>
    private readonly WorkerMachine<HurtInfo>.WorkCallback _showCallback;
    private Camera? _camera;
    private Canvas? _canvas;

    public HurtTextPanel() => _showCallback = ShowHurtInfo;

    /// <summary>A pending number.</summary>
    private sealed class HurtInfo : IReleaseAble
    {
        public string hurt = "";
        public EHIT_TYPE damageType;
        public CGameObject? go;

        /// <summary>
        /// Lets go of the object, so that a record kept for reuse doesn't hold on to it.
        /// </summary>
        public void Release() => go = null;
    }

    /// <param name="damageType">A value of MessageDefine.EHIT_TYPE.</param>
    public void AddHurtInfo(string hurt, int damageType, CGameObject go)
    {
        int maxPending = (EHIT_TYPE)damageType is EHIT_TYPE.BUFF_HIT_DECHP or EHIT_TYPE.PHY_HIT_TYPE_ADDHP ? MaxPending / 2 : MaxPending;
        // With 30 numbers waiting, healing and buff damage of others are dropped, while their
        // other hits still get in until 60. Nothing is queued while the panel is hidden or the
        // role is missing or dead.
        if (!Node.ActiveInTree || ObjectManager.mRole is not { Dead: false } role
            || !MathUtils.Distance2DLessEqual(go.Position, role.Position, MaxDistance) || (_pending.Waiting >= maxPending && go != role))
            return;
        // The record belongs to the queue until ShowHurtInfo gives it back. All three fields are
        // set, because a reused one still has its old text and type.
        var info = _infoPool.Create();
        (info.hurt, info.damageType, info.go) = (hurt, (EHIT_TYPE)damageType, go);
        _pending.AddTask(info, _showCallback);
    }

    /// <summary>Replaces the characters of a text with those of a style.</summary>
    public string TranslateHurtText(string s, string type)
    {
        _sb.Clear();
        foreach (char character in s)
        {
            if (!_styledCharacters.TryGetValue((type, character), out string? styled))
                _styledCharacters[(type, character)] = styled = Translate(type + character, $"{character}");
            _sb.Append(styled);
        }

        // Returns the given string if no character has changed, which saves a copy.
        return _sb.Equals(s) ? s : _sb.ToString();
    }

    /// <summary>
    /// A result equal to the key counts as a missing text.
    /// </summary>
    private static string Translate(string key, string fallback) =>
        TextManager.GetString(key) is var styled && styled == key ? fallback : styled;

    protected override void OnInit()
    {
        _canvas = Node.GetComponent<Canvas>();
        foreach (string template in s_templates)
            UIManager.CreateUIPrefabPool<HurtInfoItem>(PoolOf(template), Need(template));
        SystemSetting.imageQualityCallback.Add(this, _ => UpdateEffectQuality());
        UpdateEffectQuality();
    }

    protected override void OnLateFrame() => _pending.UpdateWork();

    protected override void OnDestroyed()
    {
        _pending.Release();
        _mergeableItems.Clear();
        foreach (string template in s_templates)
            PoolManagerUtils.DestoryPools(PoolOf(template));
        base.OnDestroyed();
    }

    private static string PoolOf(string template) => s_pools[template];

    /// <summary>
    /// A setting of 0 or less is passed on as 1.
    /// </summary>
    private void UpdateEffectQuality() => _pending.Init(Math.Max(SystemSetting.maxHurtNumPerFrame, 1));

    private void ShowHurtInfo(params object?[] args)
    {
        if (args[0] is not HurtInfo info)
            return;
        // The position is taken when the number's turn comes, not when it was queued. If the
        // object, its head point or the camera has gone by then, the number is dropped.
        if (info.go?.headpoint.OrNull() is { } headPoint && Camera is { } camera && _canvas != null)
        {
            var position = HeadInfoItem.GetCGameObjPosOnCanvas(headPoint, camera, _canvas, default);
            ShowNumber(info, new Vector2(position.X, position.Y + HeadOffset));
        }

        // Also reached when nothing was shown, so that the record is reused in either case.
        _infoPool.Destory(info);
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

    private void ShowNumber(HurtInfo info, Vector2 position)
    {
        // An object's damage within a short time is added up in one number, except for critical hits.
        bool canMerge = info.damageType is EHIT_TYPE.PHY_HIT_TYPE_NORMAL or EHIT_TYPE.BUFF_HIT_DECHP && int.TryParse(info.hurt, out _);
        // Must come before the search, so that items whose time is over, or which are back in
        // their pool, can't be found.
        _mergeableItems.RemoveAll(static item => item == null || !item.CanMerge);
        // For example, 120 and then 80 after 0.2 seconds become 200. A hit 0.35 seconds after the
        // first starts a new number, since merging doesn't extend the time.
        if (canMerge && _mergeableItems.Find(item => item.Owner == info.go).OrNull() is { } mergeable)
        {
            // The total replaces the text of the request, so that FindStyle formats the sum.
            // Normal and buff damage share a template for the same object, so changing the text is
            // enough.
            info.hurt = $"{mergeable.Amount += int.Parse(info.hurt)}";
            mergeable.SetText(FindStyle(info).Text);
            return;
        }

        var (template, text) = FindStyle(info);
        if (PoolManagerUtils.PopPrefab(PoolOf(template)).OrNull() is not { } number)
            return;
        // The parent depends on the type of damage and not on the template, so a critical hit on a
        // pet looks like other pet damage but goes into "HigherContent".
        number.SetParent(Need(info.damageType == EHIT_TYPE.PHY_HIT_TYPE_VA ? "HigherContent" : "LowerContent"), keepWorldPlacement: false);
        var item = number.GetOrAddComponent<HurtInfoItem>();
        // Open resets the time and motion of a reused item. The owner is set after it, and stays
        // null for numbers that mustn't be added to.
        item.Open(text, position, PoolOf(template));
        (item.Owner, item.Amount) = canMerge ? (info.go, int.Parse(info.hurt)) : (null, 0);
        if (canMerge)
            _mergeableItems.Add(item);
    }

    private (string Template, string Text) FindStyle(HurtInfo info)
    {
        bool isPet = CNpcObject.bObjIsPet(info.go);
        bool isOwn = info.go is CRoleObject;
        // The order matters: the case for pets comes before those for normal and critical damage,
        // and each case for the role before the general one. Damage of 50 is "-50" on the role and
        // "50" on others before styling, and healing is "+50". Misses and the like show a word and
        // ignore the amount.
        return info.damageType switch
        {
            EHIT_TYPE.PHY_HIT_TYPE_MISS => (isOwn ? Miss + Self : Miss, TextManager.GetString("PlayerHeadPanel_MISS")),
            EHIT_TYPE.PHY_HIT_TYPE_DODGE => (isOwn ? Miss + Self : Miss, TextManager.GetString("PlayerHeadPanel_DODGE")),
            EHIT_TYPE.PHY_HIT_TYPE_GAINT => (isOwn ? Miss + Self : Miss, TextManager.GetString("PlayerHeadPanel_GAINT")),
            EHIT_TYPE.PHY_HIT_TYPE_VA or EHIT_TYPE.PHY_HIT_TYPE_NORMAL or EHIT_TYPE.BUFF_HIT_DECHP when isPet =>
                (Pet, TranslateHurtText(info.hurt, "PlayerHeadPanel_xiashu_")),
            EHIT_TYPE.PHY_HIT_TYPE_VA when isOwn =>
                (Critical + Self, TextManager.GetString("T") + TranslateHurtText("-" + info.hurt, "PlayerHeadPanel_VA_Self_")),
            EHIT_TYPE.PHY_HIT_TYPE_VA => (Critical, TextManager.GetString("T") + TranslateHurtText(info.hurt, "PlayerHeadPanel_VA_")),
            EHIT_TYPE.PHY_HIT_TYPE_NORMAL or EHIT_TYPE.BUFF_HIT_DECHP when isOwn =>
                (Hurt + Self, TranslateHurtText("-" + info.hurt, "PlayerHeadPanel_NORMAL_Self_")),
            EHIT_TYPE.PHY_HIT_TYPE_NORMAL or EHIT_TYPE.BUFF_HIT_DECHP => (Hurt, TranslateHurtText(info.hurt, "PlayerHeadPanel_NORMAL_")),
            EHIT_TYPE.PHY_HIT_TYPE_ADDHP => (isOwn ? Heal + Self : Heal, TranslateHurtText("+" + info.hurt, "PlayerHeadPanel_ADD_")),
            _ => (Hurt, info.hurt),
        };
    }
}
