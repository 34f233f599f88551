/*
 * Expands the short forms of panels into components and adds them to the object being read.
 * ObjectFile asks Knows before it calls Add for a member, leaves the button until last and calls
 * CheckMirror once all members are in. A picture or a label becomes a pair: the component that
 * draws, and a reference that points to it and names the file. Such links are delegates around
 * indexOf, which has an answer only when the finished tree is written.
 */
using Kelmo.Engine;

namespace Kelmo.Packer;

/// <summary>
/// Short forms for what panels consist of. "sprite": "atlas/name" and "picture": "folder/name" show a picture,
/// "label" a text, "button": true makes the picture clickable, "bind" lists the objects that scripts get by name.
/// </summary>
internal sealed class PanelParts(
    SourceReader sources, ValueBuilder values, FieldCheck fieldCheck, Func<TemplateComponent, int> indexOf)
{
    const string DefaultFont = "default";
    const int Sliced = 1;

    static readonly string[] FontFiles = [".ttf", ".otf", ".ttc", ".json"];

    /// <summary>
    /// Has to list what Add handles: "bind" has no case there but falls to the default, as would
    /// any other name let through here.
    /// </summary>
    public static bool Knows(string name) => name is "sprite" or "picture" or "label" or "button" or "bind";

    public void Add(TemplateObject target, string name, SourceValue value)
    {
        switch (name)
        {
            case "sprite":
                AddPicture(target, value, "UILib.Image", "UILib.SpriteReference", "image", "atlasName", "spriteName");
                break;
            case "picture":
                AddPicture(target, value, "UILib.RawImage", "UILib.TextureReference", "rawImage", "dirName",
                    "textureName");
                break;
            case "label":
                AddLabel(target, value);
                break;
            // Takes "button": false, which adds nothing, so that the next case sees only true.
            case "button" when !value.Bool():
                break;
            case "button":
                var button = new TemplateComponent("UILib.Button");
                // The first component that draws is taken, in the order in which they were added.
                var graphic = target.Components.Find(static part => IsGraphic(ComponentType.TypeNamed(part.Type)))
                    ?? throw value.Error("a button needs a sprite, a picture or a component that draws");
                button.Set("TargetGraphic", writer => writer.Component(indexOf(graphic)));
                target.Components.Add(button);
                break;
            default:
                AddBinder(target, value);
                break;
        }
    }

    /// <summary>What would do nothing beside a picture with borders.</summary>
    public void CheckMirror(TemplateObject target, SourceValue sprite)
    {
        if (target.Components.Exists(static part => part.Type == "UILib.ImageMirror")
            && PictureFile.Settings(sources, $"ui/atlas/{sprite.Text()}.png")?.Find("border") != null)
            sources.Warn(sprite, "UILib.ImageMirror leaves pictures with borders alone; UILib.GraphicMirrorEffect does not");
    }

    /// <summary>
    /// A name without a type gives null, for which IsAssignableFrom returns false.
    /// </summary>
    static bool IsGraphic(Type? type) => typeof(Graphic).IsAssignableFrom(type);

    /// <summary>
    /// The holder has two uses: it is the field of the reference that points to the graphic, and
    /// "image" marks a sprite, which is drawn sliced and looked for in ui/atlas instead of
    /// ui/texture.
    /// </summary>
    void AddPicture(TemplateObject target, SourceValue value, string graphicType, string referenceType, string holder,
        string folderField, string nameField)
    {
        var path = value.Text();
        // "shop/icons/coin" gives the folder "shop/icons" and the name "coin". Without a slash
        // this is -1: the whole text becomes the name, no folder is set and no file is looked for.
        var slash = path.LastIndexOf('/');
        var graphic = new TemplateComponent(graphicType);
        if (holder == "image")
            graphic.Set("Kind", static writer => writer.Number(Sliced));
        var reference = new TemplateComponent(referenceType);
        reference.Set(holder, writer => writer.Component(indexOf(graphic)));
        var file = $"ui/{(holder == "image" ? "atlas" : "texture")}/{path}";
        if (slash >= 0 && !sources.Has(file + ".png") && !sources.Has(file + ".jpg"))
            sources.Warn(value, $"there is no picture {file}.png{sources.OtherCase(file + ".png")}");
        if (slash >= 0)
            reference.Set(folderField, writer => writer.Text(path[..slash]));
        reference.Set(nameField, writer => writer.Text(path[(slash + 1)..]));
        target.Components.AddRange([graphic, reference]);
    }

    /// <summary>A text, or a record: "font" and all fields of the label.</summary>
    void AddLabel(TemplateObject target, SourceValue value)
    {
        var label = new TemplateComponent("UILib.Text");
        label.Set("RaycastTarget", static writer => writer.Bool(false));
        var font = DefaultFont;
        // A plain text keeps the default font; only a record can name another.
        if (value.Plain is string)
            label.Set("Text", writer => values.Write(writer, value));
        else
            foreach (var (field, given) in value.Record())
            {
                if (field == "font")
                {
                    font = given.Text();
                    // The panel's own font is exempt from the search for a file. Any other needs
                    // one of the known endings; if none is there, the name is still written after
                    // the warning.
                    if (font != UIPanel.OwnFont && !Array.Exists(FontFiles, type => sources.Has($"ui/font/{font}{type}")))
                        sources.Warn(given, $"there is no font ui/font/{font}.ttf");
                    // The font belongs to the reference added below, not to the label, so it must
                    // skip the field check and Set.
                    continue;
                }

                fieldCheck.Run(label.Type, field, given);
                label.Set(field, writer => values.Write(writer, given));
            }

        var reference = new TemplateComponent("UILib.DynamicFontReference");
        reference.Set("text", writer => writer.Component(indexOf(label)));
        reference.Set("fontName", writer => writer.Text(font));
        target.Components.AddRange([label, reference]);
    }

    void AddBinder(TemplateObject target, SourceValue value)
    {
        var binder = new TemplateComponent("UILib.UIViewBinder");
        var bound = value.List();
        // The count is written ahead of the entries, so the loop has to write exactly one record
        // for each item, and each record exactly the one field it announces.
        binder.Set("fields", writer => writer.List(bound.Count, () =>
        {
            foreach (var item in bound)
            {
                writer.Record(1, () =>
                {
                    writer.Field("obj");
                    // An entry "Panel/Button" is passed on as "@:Panel/Button", in a copy, so that
                    // it is written as a reference and not as text. The item itself keeps its
                    // text.
                    values.Write(writer, item with { Plain = "@:" + item.Text() });
                });
            }
        }));
        var viewer = new TemplateComponent("UILib.UIViewer");
        viewer.Set("binders", writer => writer.List(1, () => writer.Component(indexOf(binder))));
        target.Components.AddRange([binder, viewer]);
    }
}
