/*
 * Builds a tree of TemplateObjects from the JSON of an object and turns it into bytes. The
 * constructor reads the whole tree through Object, which calls itself for children and copies,
 * leaves meshes to AddMesh and hands the short forms of panels to PanelParts. Component fields are
 * kept as delegates, because a reference to another object or component is written as an index
 * that the TemplateWriter gives. Build makes that writer after the tree is complete, and
 * WriteObject then finds the targets by their path below the root.
 */
using Kelmo.Engine;
using Matrix = System.Numerics.Matrix4x4;
using Node = SharpGLTF.Schema2.Node;

namespace Kelmo.Packer;

/// <summary>
/// Reads the JSON of objects: panels, scenes, effects. An object has name, layer, tag, active, static, position,
/// rotation,
/// scale, components and children; rect stands for a UiRect, mesh for the components that draw it, copies for one
/// child each (x, y, z, yaw, scale). <see cref="PanelParts"/> adds the short forms of panels.
/// </summary>
internal sealed class ObjectFile
{
    /// <summary>On which the UI's camera sees panels, whatever UI layer they are put on.</summary>
    const string PanelLayer = "LayerUI2";

    readonly string path;
    readonly string defaultLayer;
    readonly SourceReader sources;
    readonly ReferenceList references;
    readonly ValueBuilder values;
    readonly PanelParts panelParts;
    readonly FieldCheck fieldCheck;
    readonly TemplateObject root;
    /// <summary>
    /// Null while the tree is read. Delegates that ask it for an index may run only after Build has
    /// set it.
    /// </summary>
    TemplateWriter? writer;

    ObjectFile(string path, SourceReader sources, ReferenceList references)
    {
        this.path = path;
        this.sources = sources;
        this.references = references;
        values = new ValueBuilder(references, WriteObject);
        fieldCheck = new FieldCheck(sources);
        // The lambda looks up the field when it is called; here writer is still null.
        panelParts = new PanelParts(sources, values, fieldCheck, component => writer!.IndexOf(component));
        // Has to be set before Object runs, which gives this layer to objects that name none.
        // Children do not take over the layer of their parent.
        defaultLayer = path.StartsWith("ui/", StringComparison.Ordinal) ? PanelLayer : "";
        var file = sources.Json(path);
        root = Object(file, Path.GetFileNameWithoutExtension(path));
        MeshColliders.CheckPlaces(file, sources);
    }

    /// <param name="finish">Sees the root before it is written.</param>
    public static byte[] Build(
        string path, SourceReader sources, ReferenceList references, Action<TemplateObject>? finish = null)
    {
        var file = new ObjectFile(path, sources, references);
        // May still change the tree, so it comes before the writer is made from the root.
        finish?.Invoke(file.root);
        file.writer = new TemplateWriter(file.root);
        return file.writer.ToArray();
    }

    TemplateObject Object(SourceValue source, string defaultName)
    {
        // Group calls back with this member taken out, so that the second visit goes past this
        // line.
        if (source.Find("copies") is { } copies)
            return Group(source, copies.List(), defaultName);
        var target = new TemplateObject(source.Find("name")?.Text() ?? defaultName) { Layer = defaultLayer };
        // AddMesh may put the first mesh on an object below; the colliders are told which one it
        // is.
        var drawn = target;
        var place = new TemplateComponent("Transform");
        // A button wants to know what it is drawn by.
        foreach (var (name, value) in source.Record().OrderBy(static member => member.Name == "button"))
        {
            switch (name)
            {
                case "name":
                    break;
                case "layer":
                    // A number is kept as its digits. Only a name is looked up, and an unknown one
                    // is still set after the warning.
                    target.Layer = value.Plain is long number ? number.ToString() : value.Text();
                    if (value.Plain is string layer && ProjectLayers.Number(layer) < 0)
                        sources.Warn(value, $"no layer is called {layer}");
                    break;
                case "tag":
                    target.Tag = value.Text();
                    break;
                case "active":
                    target.IsActive = value.Bool();
                    break;
                case "static":
                    target.IsStatic = value.Bool();
                    break;
                case "position":
                    Set(place, "LocalPosition", value.Numbers(3, 3));
                    break;
                case "rotation":
                    Set(place, "LocalRotation", value.Numbers(3, 4));
                    break;
                case "scale":
                    // A single number counts for all three axes: 2 becomes 2, 2, 2.
                    Set(place, "LocalScale", value.Items == null ? Even(value) : value.Numbers(3, 3));
                    break;
                case "rect":
                    target.Components.Add(Rect(value));
                    break;
                case "mesh":
                    drawn = AddMesh(target, value, source.Find("material"));
                    break;
                // The mesh looks this up itself, so the order of the two in the file does not
                // matter. The case keeps the name from being refused below.
                case "material":
                    break;
                case "components":
                    target.Components.AddRange(value.List().Select(Component));
                    // The type is there: AddRange has just run Component on each entry, which
                    // throws where it is missing.
                    var parts = value.List().ToLookup(static part => part.Find("type")!.Text());
                    if (parts["ParticleSystem"].FirstOrDefault() is { } particles && !parts.Contains("ParticleRenderer"))
                        sources.Warn(particles, "nobody sees particles without a ParticleRenderer");
                    break;
                case "children":
                    target.Children.AddRange(value.List().Select(child => Object(child, "object")));
                    break;
                default:
                    if (!PanelParts.Knows(name))
                        throw value.Error($"an object has no \"{name}\"");
                    // A button arrives here last, because the sort puts false before true and
                    // otherwise keeps the order of the file. What draws it has been added by then,
                    // wherever it stands.
                    panelParts.Add(target, name, value);
                    break;
            }
        }

        // Waits for the end of the loop, when all components are there and drawn is settled, in
        // whatever order the file names them.
        MeshColliders.Complete(target, drawn);
        if (source.Find("sprite") is { } sprite)
            panelParts.CheckMirror(target, sprite);
        // Goes to the front whatever the order of the members. An object without position,
        // rotation and scale gets no Transform here.
        if (place.Fields.Count > 0)
            target.Components.Insert(0, place);
        return target;
    }

    static float[] Even(SourceValue scale) => [(float)scale.Number(), (float)scale.Number(), (float)scale.Number()];

    static void Set(TemplateComponent component, string field, float[] numbers) =>
        component.Set(field, value => value.Numbers(numbers));

    /// <summary>The object itself only holds its copies together: they have all that it consists of.</summary>
    TemplateObject Group(SourceValue source, List<SourceValue> places, string defaultName)
    {
        // Splits the members in two: the group keeps name and place, each copy gets the rest.
        // Layer and static go to both, since nothing is inherited. With the name "tree", a mesh
        // and two copies, this gives an object "tree" without a mesh and below it two objects
        // "tree" that draw it.
        var group = Object(Part(IsOfGroup), defaultName);
        var copy = Part(static name => name is "layer" or "static" || name != "copies" && !IsOfGroup(name));
        // Object reads the members anew for each place, so the copies share no TemplateObject.
        foreach (var place in places)
            group.Children.Add(PlacedAt(Object(copy, group.Name), place.Numbers(3, 5)));
        return group;

        SourceValue Part(Predicate<string> isWanted) =>
            source with { Members = source.Record().FindAll(member => isWanted(member.Name)) };

        static bool IsOfGroup(string name) =>
            name is "name" or "layer" or "tag" or "active" or "static" or "position" or "rotation" or "scale";
    }

    /// <summary>
    /// Takes x, y, z and, if given, yaw and scale: [4, 0, 1, 90, 2] sets the position 4, 0, 1, the
    /// rotation 0, 90, 0 and the scale 2, 2, 2. With three numbers, rotation and scale are not set.
    /// </summary>
    static TemplateObject PlacedAt(TemplateObject target, float[] place)
    {
        var transform = new TemplateComponent("Transform");
        Set(transform, "LocalPosition", place[..3]);
        if (place.Length > 3)
            Set(transform, "LocalRotation", [0, place[3], 0]);
        if (place.Length > 4)
            Set(transform, "LocalScale", [place[4], place[4], place[4]]);
        target.Components.Insert(0, transform);
        return target;
    }

    static TemplateComponent Rect(SourceValue source)
    {
        var rect = new TemplateComponent("UiRect");
        foreach (var (name, value) in source.Record())
        {
            switch (name)
            {
                case "anchors":
                    // The lower corner comes first: [0, 0, 1, 0.5] gives AnchorMin 0, 0 and
                    // AnchorMax 1, 0.5.
                    var anchors = value.Numbers(4, 4);
                    Set(rect, "AnchorMin", anchors[..2]);
                    Set(rect, "AnchorMax", anchors[2..]);
                    break;
                case "pivot":
                    Set(rect, "Pivot", value.Numbers(2, 2));
                    break;
                case "size":
                    Set(rect, "SizeDelta", value.Numbers(2, 2));
                    break;
                case "position":
                    Set(rect, "AnchoredPosition", value.Numbers(2, 2));
                    break;
                default:
                    throw value.Error($"a rect has no \"{name}\", only anchors, pivot, position and size");
            }
        }

        return rect;
    }

    /// <summary>Files may use the names by which scripts know the classes of panels.</summary>
    static string TypeOf(string name) => name.StartsWith("UI.", StringComparison.Ordinal) ? "Kelmo" + name[2..] : name;

    TemplateComponent Component(SourceValue source)
    {
        var component = new TemplateComponent(
            TypeOf((source.Find("type") ?? throw source.Error("a component needs a \"type\"")).Text()));
        if (ComponentType.Find(component.Type) == null)
            sources.Warn(source, $"no component is called {component.Type}");
        foreach (var (name, value) in source.Record())
        {
            if (name == "type")
                continue;
            // The check runs while reading, but the value is written later, when all objects that
            // it may name are in the tree.
            fieldCheck.Run(component.Type, name, value);
            component.Set(name, writer => values.Write(writer, value));
        }

        return component;
    }

    /// <returns>What draws the first mesh: the object itself, or one below it where the file gives the mesh a place.</returns>
    TemplateObject AddMesh(TemplateObject target, SourceValue source, SourceValue? material)
    {
        var (file, part) = ReferenceList.Split(source.Text());
        if (!sources.HasModel(file))
        {
            // Gathered, not thrown, so that the rest of the file is still read; ToArray of the
            // ReferenceList throws all such mistakes together.
            references.Report(source.Error($"there is no model file {file}{sources.OtherCase(file)}"));
            return target;
        }

        if (material != null && !MaterialFile.IsMaterial(material.Text().TrimStart('@')))
            sources.Warn(material, $"{material.Text()} is no material: that is a file like material/bark.json");
        var first = target;
        var model = sources.Model(file);
        if (part.Length == 0 && model.MovesFiguresTwice)
            sources.Warn(new SourceException(file, 0,
                "its figures are moved, turned or scaled twice in scenes; apply that to their armature in the 3D program"));
        var meshes = model.Drawn(source, part);
        for (var i = 0; i < meshes.Count; i++)
        {
            var (mesh, node, place) = meshes[i];
            // A material named in the file replaces all those of the mesh: its one reference
            // number is repeated for each primitive, so three primitives get the same number three
            // times.
            var materials = material == null
                ? Drawing.Materials(references, sources, file, mesh)
                : Enumerable.Repeat(references.Add(material, material.Text()), mesh.Primitives.Count).ToArray();
            var owner = target;
            // Only the first mesh can sit on the target itself, and only if it is not moved,
            // turned or scaled. Each other one gets an object of its own, which has to be given
            // layer and static by hand.
            if (i > 0 || !place.IsIdentity)
            {
                owner = new TemplateObject(mesh.Name) { Layer = target.Layer, IsStatic = target.IsStatic };
                target.Children.Add(Placed(owner, model, node, place));
            }

            owner.Components.AddRange(Drawing.Still(references, file, model, mesh, materials));
            // The owner, not what Placed returned: that may be an outer object that draws nothing.
            if (i == 0)
                first = owner;
        }

        return first;
    }

    /// <summary>What is turned below an unevenly scaled object stays below it, and below all above.</summary>
    static TemplateObject Placed(TemplateObject target, GltfModel model, Node? node, Matrix place)
    {
        // Decompose fails where an uneven scale above a rotation skews the matrix, as no single
        // position, rotation and scale can express that. The chain of nodes is then rebuilt, which
        // needs a node to start from.
        if (Matrix.Decompose(place, out var scale, out var rotation, out var position) || node == null)
        {
            target.Components.AddRange(Drawing.Place(position, rotation, scale));
            return target;
        }

        target.Components.AddRange(Drawing.Place(model, node));
        // Wraps the result in one object for each parent, from the inside out: a mesh at Hand
        // below Arm below Body returns Body, which holds Arm, which holds the target.
        while ((node = model.ParentOf(node)) != null)
        {
            var outer = new TemplateObject(node.Name) { Layer = target.Layer, IsStatic = target.IsStatic };
            outer.Components.AddRange(Drawing.Place(model, node));
            outer.Children.Add(target);
            target = outer;
        }

        return target;
    }

    /// <summary>"Panel/Button" names an object below the root, "Panel/Button:Image" one of its components.</summary>
    void WriteObject(ValueWriter output, SourceValue place, string target)
    {
        // "Panel/Button:UI.Image" is split into the steps "Panel/Button" and the type
        // "Kelmo.Image".
        var colon = target.LastIndexOf(':');
        var (steps, type) = colon < 0 ? (target, "") : (target[..colon], TypeOf(target[(colon + 1)..]));
        // The path starts below the root, whose own name is not part of it; an empty path means
        // the root itself. Among children of the same name the first is taken.
        var found = root;
        foreach (var step in steps.Split('/', StringSplitOptions.RemoveEmptyEntries))
            found = found.Children.Find(child =>
                child.Name == step) ?? throw place.Error($"{path} has no object {steps}");
        if (type.Length == 0)
            output.SceneObject(writer!.IndexOf(found));
        else
            output.Component(writer!.IndexOf(
                found.Components.Find(component =>
                    component.Type == type) ?? throw place.Error($"{found.Name} has no {type}")));
    }
}
