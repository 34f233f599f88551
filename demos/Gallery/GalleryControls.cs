/*
 * Shows seven kinds of control in five columns, one column for each state, and below them a row of
 * controls to try out. Build makes a control for each column and passes it to Show with the column
 * number, which brings it into that state. The controls in the lower row report what happens to
 * them in one common label.
 */
using Kelmo.Engine;

namespace Kelmo.Demos;

public sealed class GalleryControls : Demo
{
    /// <summary>
    /// The place in this list is the number that Show switches on, so the order here and its cases
    /// must agree.
    /// </summary>
    static readonly string[] Looks = ["normal", "under the pointer", "pressed", "selected", "switched off"];

    public override string Summary => "every control in every state";

    public override void Build()
    {
        var page = Workshop.Page(Workshop.Open());
        for (var i = 0; i < Looks.Length; i++)
            Workshop.Label(page, Looks[i], Left(i), 20, 200, 30, 16);
        for (var i = 0; i < Looks.Length; i++)
        {
            Show(Workshop.Toggle(page, $"Toggle {i}", Left(i), 130, 32), i);
            Show(Workshop.Slider(page, $"Slider {i}", Left(i), 195, 200, 20), i);
            Show(Workshop.Scrollbar(page, $"Bar {i}", Left(i), 250, 200, 16), i);
        }

        for (var i = 0; i < Looks.Length; i++)
        {
            Show(Workshop.Button(page, "Button", Left(i), 60, 200, 44), i);
            Show(Workshop.Dropdown(page, $"Dropdown {i}", Left(i), 300, 200, 36, "one", "two", "three"), i);
            var entry = Workshop.Entry(page, "write here", Left(i), 370, 200, 36);
            // Columns 0, 2 and 4 stay empty and the others hold text, so that the fields are seen
            // both ways.
            entry.Text = i % 2 == 0 ? "" : "some text";
            Show(entry, i);
        }

        // Shared by the listeners below, so it shows the latest report alone.
        var said = Workshop.Label(page, "", 40, 650, 1200, 40);
        var button = Workshop.Button(page, "Try me", 40, 590, 200, 44);
        button.Clicked!.AddListener(() => said.Text = "clicked");
        var mail = Workshop.Entry(page, "a mail address", 280, 590, 300, 44);
        mail.ContentType = EntryContent.Email;
        mail.ValueChanged!.AddListener(text => said.Text = text);
        var place = Workshop.Dropdown(page, "Place", 620, 590, 240, 44, "village", "forest", "mountain", "harbour");
        place.ValueChanged!.AddListener(value => said.Text = $"choice {value}");
        var sound = Workshop.Slider(page, "Sound", 900, 602, 340, 20);
        // The format P0 multiplies by 100: a value of 0.25 is shown as 25 percent.
        sound.ValueChanged!.AddListener(value => said.Text = $"{value:P0}");
    }

    /// <summary>
    /// Columns are 245 apart and the widest controls 200, which leaves 45 between them; the last
    /// column starts at 1020.
    /// </summary>
    static float Left(int column) => 40 + column * 245;

    /// <summary>Brings a control into a state by the same calls that the pointer makes.</summary>
    static void Show(Selectable control, int look)
    {
        // Look 0 matches no case and leaves the control as it was made.
        switch (look)
        {
            case 1:
                control.OnEnter(null);
                break;
            case 2:
                control.OnDown(new PointerEvent(null));
                break;
            // An input field in this column matches no case, so it keeps its normal look.
            case 3 when control is not InputField:
                control.OnSelect(null);
                break;
            case 4:
                control.Interactable = false;
                break;
        }
    }
}
