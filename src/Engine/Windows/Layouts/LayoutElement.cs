/*
 * Turns one element of a layout file into the components of a node draft. The constructor adds the
 * components that the type needs, TryRead takes the attributes that don't depend on the type, and
 * Finish converts position and size once the last attribute is read. LayoutReader keeps this
 * order, and offers an attribute to the components only if TryRead returns false. Position and
 * size gather in a LayoutPlace until then, since anchors, margins and sizes affect each other and
 * can come in any order.
 */
using System.Linq;
using System.Numerics;
using Orrin.Engine.Storage;
using Orrin.Engine.Windows.Pointers;
using Orrin.Engine.Windows.Styles;

namespace Orrin.Engine.Windows.Layouts;

/// <summary>An element of a layout file while it is being read: its components, and the attributes that all elements can have.</summary>
internal sealed class LayoutElement
{
    /// <summary>The style of areas that take pointer events but aren't visible.</summary>
    private const string InvisibleStyle = "none";

    /// <summary>Sliders with this style only show a value. They can't be moved.</summary>
    private const string ShowingStyle = "bar";

    private readonly LayoutPlace _place = new();
    private readonly ComponentDraft _area = new(typeof(Area));
    /// <summary>
    /// Kept until Finish, which asks the kit for the natural size of this style.
    /// </summary>
    private string _style = "";

    /// <summary>
    /// Fills the component list in the order area, helpers, main component. An element of type Area
    /// gets no second one: its Main is the area itself.
    /// </summary>
    public LayoutElement(NodeDraft node, Type type)
    {
        Node = node;
        Type = type;
        node.Components.Add(_area);
        if (type.IsSubclassOf(typeof(PointerTarget)))
            Add(typeof(Image));
        // A scroll view that already got an image above keeps that one, because GetOrAdd searches
        // the list first. Only its style is set.
        if (type.IsAssignableTo(typeof(ScrollView)))
            GetOrAdd(typeof(Image))[nameof(Image.Style)] = InvisibleStyle;
        if (type.IsAssignableTo(typeof(InputField)))
            Add(typeof(FieldText));
        Main = type == typeof(Area) ? _area : Add(type);
        // The body style is a base. A style attribute and single attributes such as a font size
        // are read later and overwrite it.
        if (IsText)
            Apply(TextStyles.Body);
    }

    public NodeDraft Node { get; }

    public Type Type { get; }

    /// <summary>The component of the element's type.</summary>
    public ComponentDraft Main { get; }

    private bool IsText => Type.IsAssignableTo(typeof(Text));

    public ComponentDraft Add(Type type)
    {
        var component = new ComponentDraft(type);
        Node.Components.Add(component);
        return component;
    }

    /// <summary>Reads an attribute that all elements can have. False if it isn't one.</summary>
    /// <exception cref="FormatException">The value can't be understood.</exception>
    public bool TryRead(string attribute, string value)
    {
        switch (attribute)
        {
            // LayoutReader has already given the name to the draft. Returning true keeps it from
            // being reported as unknown.
            case "name":
                return true;
            case "active":
                Node.Active = Read<bool>(value);
                return true;
            case "tag":
                Node.Tag = value;
                return true;
            case "layer":
                Node.Layer = Read<int>(value);
                return true;
            case "scale":
                Node.Scale = new(Read<float>(value));
                return true;
            case "rotation":
                Node.Rotation = Angles.FromEuler(new(0, 0, Read<float>(value)));
                return true;
            case "style":
                ReadStyle(value);
                return true;
            case "opacity":
                GetOrAdd(typeof(OpacityGroup))[nameof(OpacityGroup.Opacity)] = Read<float>(value);
                return true;
            case "clip":
                if (Read<bool>(value))
                    GetOrAdd(typeof(ClipArea));
                return true;
            case "share":
                GetOrAdd(typeof(Sizing))[nameof(Sizing.Share)] = Read<float>(value);
                return true;
            case "ignored":
                GetOrAdd(typeof(Sizing))[nameof(Sizing.IsIgnored)] = Read<bool>(value);
                return true;
            default:
                return TryReadPlace(attribute, value);
        }
    }

    /// <summary>Writes the position and size, once all attributes are read.</summary>
    public void Finish()
    {
        // Filling is decided before the natural size is known, so that only a written width or
        // height prevents it.
        if (Type == typeof(Area))
            _place.FillByDefault();
        // The natural size replaces only what the file leaves out, on each axis by itself: 120 by
        // 40 with a written width of 200 gives 200 by 40. An axis without a positive natural size
        // stays null, which means unknown.
        var natural = Kit.SizeOf(_style);
        _place.Width ??= natural.X > 0 ? natural.X : null;
        _place.Height ??= natural.Y > 0 ? natural.Y : null;
        var (width, height) = _place.Apply(_area);
        // FitContent is told which axes are unknown. An element whose axes are all stretched or
        // sized needs none, and a plain area gets none here.
        if ((!width && !height) || Type == typeof(Area))
            return;
        var fit = GetOrAdd(typeof(FitContent));
        fit[nameof(FitContent.Width)] = width;
        fit[nameof(FitContent.Height)] = height;
    }

    private static T Read<T>(string value) => (T)LayoutValues.Read(value, typeof(T));

    /// <summary>
    /// Matches derived types too, so a component that is already of this type, or derived from it,
    /// is reused instead of joined by a second one.
    /// </summary>
    private ComponentDraft GetOrAdd(Type type) => Node.Components.Find(component => component.Type.IsAssignableTo(type)) ?? Add(type);

    private bool TryReadPlace(string attribute, string value)
    {
        switch (attribute)
        {
            case "at":
                return _place.TryAnchor(value) ? true : throw new FormatException($"must be one of {string.Join(", ", LayoutPlace.Names)}");
            case "x":
                _place.Offset = _place.Offset with { X = Read<float>(value) };
                return true;
            case "y":
                _place.Offset = _place.Offset with { Y = Read<float>(value) };
                return true;
            case "width":
                _place.Width = Read<float>(value);
                return true;
            case "height":
                _place.Height = Read<float>(value);
                return true;
            // One number sets both. Attributes other than the style are read in file order, so a
            // size of 64 followed by a width of 100 gives 100 by 64.
            case "size":
                (_place.Width, _place.Height) = Read<Vector2>(value) is var size ? (size.X, size.Y) : default;
                return true;
            case "margin":
                _place.Margins = Read<Margins>(value);
                return true;
            case "pivot":
                _place.Pivot = Read<Vector2>(value);
                return true;
            default:
                return false;
        }
    }

    /// <summary>
    /// A text style sets properties of the text component itself. Other elements get their style
    /// through an image, which is added if there is none.
    /// </summary>
    private void ReadStyle(string name)
    {
        _style = name;
        if (IsText)
            Apply(TextStyles.Find(name) ?? throw new FormatException($"must be one of {string.Join(", ", TextStyles.Names)}"));
        else if (Kit.Names.Contains(name))
            Dress(GetOrAdd(typeof(Image)), name);
        else
            throw new FormatException($"must be one of {string.Join(", ", Kit.Names)}");
    }

    private static void Dress(ComponentDraft image, string style)
    {
        image[nameof(Image.Style)] = style;
        if (style == ShowingStyle)
            image[nameof(Image.Touchable)] = false;
    }

    private void Apply(TextStyle style)
    {
        Main[nameof(Text.FontSize)] = style.Size;
        Main[nameof(Text.Weight)] = style.Weight;
        Main[nameof(Text.Color)] = style.Color;
        Main[nameof(Text.Align)] = style.Align;
        Main[nameof(Text.Outline)] = style.Outline;
    }
}
