/*
 * Drives one input field through queued text, key and pointer events and checks its text, caret,
 * label and events. The constructor builds the field with a label and a hint and lets ValueChanged
 * fill the list heard, which tests clear before they count what comes next. Write and Hold queue
 * events and then step the runtime, because an event has its effect in a frame. Some tests set
 * properties from code instead, where other rules hold than for typed text.
 */
using System.Numerics;

namespace Kelmo.Engine.Tests;

[Collection("Engine")]
public sealed class InputFieldTests : PointerWorld
{
    readonly InputField field;
    readonly TextLabel label;
    readonly List<string> heard = [];

    public InputFieldTests()
    {
        var box = Box(Root, "field", 100, 100, 200, 30, typeof(InputField));
        label = Get<TextLabel>(Below(box, "text", 190, 30, typeof(TextLabel)));
        (label.Font, label.FontSize) = (Font.CreateDynamic("", 16), 16);
        var hint = Get<TextLabel>(Below(box, "hint", 190, 30, typeof(TextLabel)));
        field = Get<InputField>(box);
        field.TextComponent = label;
        field.Placeholder = hint;
        // From here on each change of the text lands in heard, so a test can tell how often it was
        // told and with what.
        field.ValueChanged!.AddListener(heard.Add);
        Step();
    }

    [Fact]
    public void Typing_selecting_and_pasting()
    {
        Assert.True(field.Placeholder!.Enabled);
        Click(120, 110);
        Assert.True(field.IsFocused);
        Write("Hello world");
        Assert.Equal("Hello world", label.Text);
        Assert.False(field.Placeholder.Enabled);
        // Selects the word before the caret, which stands at the end, so the cut takes "world" and
        // leaves "Hello " with its space.
        Hold(KeyCode.LeftControl, KeyCode.LeftShift, KeyCode.Left);
        Hold(KeyCode.LeftControl, KeyCode.X);
        Assert.Equal("Hello ", field.Text);
        Key(KeyCode.Home);
        // Pasted at the start, "world" puts the caret at 5, and the sign that is written next goes
        // in there.
        Hold(KeyCode.LeftControl, KeyCode.V);
        Write("\ud83d\ude00");
        Assert.Equal("world\ud83d\ude00Hello ", field.Text);
        // Backspace takes both halves of the surrogate pair and brings the caret back to 5; Delete
        // then takes the "H" behind it.
        Key(KeyCode.Backspace);
        Key(KeyCode.Delete);
        Assert.Equal("worldello ", field.Text);
        Assert.Equal(5, field.CaretPosition);
        // The text has 10 characters, so -3 and 99 are brought to its two ends, 0 and 10.
        field.SelectionAnchor = -3;
        field.SelectionFocus = 99;
        Assert.Equal((0, 10), (field.SelectionAnchor, field.SelectionFocus));
        // Escape brings back the text from before the edit, which was empty, and gives up both the
        // focus and the selection.
        Key(KeyCode.Escape);
        Assert.Equal("", field.Text);
        Assert.True(field.WasCancelled);
        Assert.False(field.IsFocused);
        Assert.Null(Events.SelectedObject);
    }

    [Theory]
    [InlineData(EntryContent.Integer, "-1-2.3a", "-123")]
    [InlineData(EntryContent.Decimal, "1.5.0x", "1.50")]
    [InlineData(EntryContent.Alphanumeric, "a b-c9", "abc9")]
    [InlineData(EntryContent.Name, "anna  o'nEIL", "Anna O'neil")]
    [InlineData(EntryContent.Email, "a..b@c@d e.f", "a.b@cde.f")]
    public void A_kind_of_content_lets_only_its_characters_in(EntryContent kind, string typed, string expected)
    {
        field.ContentType = kind;
        field.Activate();
        Write(typed);
        Assert.Equal(expected, field.Text);
    }

    /// <summary>The view names its fields in any order.</summary>
    [Theory]
    [InlineData("ContentType=Password", "Password None Single")]
    [InlineData("ContentType=Integer", "Standard Integer Single")]
    [InlineData("InputType=Password", "Password None Single")]
    [InlineData("InputType=Password ContentType=Email", "Password Email Single")]
    [InlineData("CharacterValidation=None ContentType=Pin", "Password None Single")]
    [InlineData("LineType=SeveralReturnBreaks ContentType=Name", "Standard Name SeveralReturnBreaks")]
    [InlineData("LineType=SeveralReturnBreaks Text=a\nb", "Standard None SeveralReturnBreaks a\nb")]
    [InlineData("Text=a\nbc CharacterLimit=2", "Standard None Single ab")]
    public void A_view_says_what_a_field_is_like(string fields, string expected)
    {
        // Each pair is one field of the view. A kind of content sets the input type and the
        // validation, but one that is named itself wins: InputType=Password with Email stays a
        // password, and CharacterValidation=None with Pin stays None.
        var named = fields.Split(' ');
        // The same fields are set forwards and backwards and must give the same result, so reading
        // may not depend on which comes first.
        foreach (var order in new[] { named, [.. named.Reverse()] })
        {
            var view = new TemplateComponent("InputField");
            foreach (var pair in order.Select(static one => one.Split('=')))
                view.Set(pair[0], value =>
                {
                    // A value that reads as a number is stored as one, as in CharacterLimit=2;
                    // others are stored as text.
                    if (int.TryParse(pair[1], out var number))
                        value.Number((long)number);
                    else
                        value.Text(pair[1]);
                });
            // The template is inactive, so its copy is not shown yet when its properties are first
            // read.
            var root = new TemplateObject("view") { IsActive = false, Components = { view } };
            var writer = new BundleWriter("view");
            // The view goes through the bytes of a bundle and is loaded again, so the test covers
            // writing and reading as well as the field.
            writer.Add("view", AssetKind.Template, 1, new TemplateWriter(root).ToArray());
            var copy = ((SceneObject)EngineObject.Copy(Bundle.Open(writer.ToArray())!.Load<SceneObject>("view")!))
                .FindComponent<InputField>()!;
            // Listens before the copy is first activated, so a change reported while it is being
            // shown would be heard.
            copy.ValueChanged!.AddListener(heard.Add);

            // Scripts ask before it is shown, too.
            foreach (var isShown in new[] { false, true })
            {
                copy.SceneObject.SetActive(isShown);
                // With Text=a\nbc and a limit of 2 the single line loses its break first and is
                // then cut, which gives "ab"; cutting first would leave "a". TrimEnd takes the
                // space that remains when there is no text.
                Assert.Equal(
                    expected, $"{copy.InputType} {copy.CharacterValidation} {copy.LineType} {copy.Text}".TrimEnd());
            }

            Assert.Empty(heard);

            // Who calls it custom keeps what there is.
            copy.ContentType = EntryContent.Custom;
            // Compares the first two words of the expected text, the input type and the
            // validation, which a change to Custom must not touch.
            Assert.StartsWith($"{copy.InputType} {copy.CharacterValidation} ", expected);
        }
    }

    [Fact]
    public void A_field_comes_back_as_it_went_whatever_was_done_with_it_and_its_copies_are_alike()
    {
        string[] texts = ["Ab c", "-12.5", "x\ud83d\ude00y", "one\r\ntwo", "a@b.c"];
        // A fixed seed gives the same steps in each run, so a failure can be repeated.
        var random = new Random(1);
        // The upper bound of Next is excluded, so Next(10) picks kinds 0 to 9. The steps mix
        // changes from code with typed ones, since both have to leave a state that can be stored
        // and read again.
        Action[] steps =
        [
            () => field.ContentType = (EntryContent)random.Next(10),
            () => field.LineType = (EntryLines)random.Next(3),
            () => field.InputType = (EntryInput)random.Next(3),
            () => field.CharacterValidation = (EntryValidation)random.Next(6),
            () => field.CharacterLimit = random.Next(12),
            () => field.Text = texts[random.Next(texts.Length)],
            () => Write(texts[random.Next(texts.Length)]),
            () => Key(random.Next(2) == 0 ? KeyCode.Backspace : KeyCode.Return),
        ];
        for (var i = 0; i < 500; i++)
        {
            // Typed text and keys need a focused field, and the round before has ended with
            // Deactivate.
            field.Activate();
            // Runs one to nine steps, as the count goes down to zero inclusive.
            for (var count = random.Next(9); count >= 0; count--)
                steps[random.Next(steps.Length)]();
            field.Deactivate();
            // Cleared after the edit has ended, so the count below covers hiding, showing and
            // copying, which must report no change.
            heard.Clear();
            var before = StateOf(field);
            field.SceneObject.SetActive(false);
            field.SceneObject.SetActive(true);
            var copy = (SceneObject)EngineObject.Copy(field.SceneObject);
            Assert.Equal((before, before, 0), (StateOf(field), StateOf(copy.FindComponent<InputField>()!), heard.Count));
            // Takes the copy away so that 500 rounds do not fill the scene with fields.
            EngineObject.Destroy(copy);
        }

        // Holds the settings and the text; caret, selection and focus are no part of the
        // comparison.
        static string StateOf(InputField field) =>
            $"{field.ContentType} {field.InputType} {field.CharacterValidation} {field.LineType} {field.CharacterLimit} {field.Text}";
    }

    [Fact]
    public void A_validator_decides_and_may_fail()
    {
        // Announces the error that the validator throws below, as a test expects it.
        EngineEar.Expect("wanted");
        // Called for each typed character. A thrown error drops the character just as '\0' does,
        // and typing goes on: "ax-bcd" gives A, B and C, and the limit of 3 keeps the d out.
        field.ValidateInput = (text, position, typed) => typed switch
        {
            'x' => throw new InvalidOperationException("wanted"),
            '-' => '\0',
            _ => char.ToUpperInvariant(typed),
        };
        field.CharacterLimit = 3;
        field.Activate();
        Write("ax-bcd");
        Assert.Equal("ABC", field.Text);
        // Text set from code is cut to the limit but does not pass the validator, so "lon" stays
        // in small letters.
        field.Text = "longer than that";
        Assert.Equal("lon", field.Text);
        // Null is taken as an empty text, so readers get "" back.
        field.Text = null;
        Assert.Equal("", field.Text);
    }

    [Fact]
    public void The_label_shows_the_part_around_the_caret()
    {
        field.ContentType = EntryContent.Password;
        // The label gets one star for each character, while the field keeps the text itself.
        field.Text = "secret";
        Assert.Equal("******", label.Text);
        field.ContentType = EntryContent.Standard;
        // Makes 80 characters, "0 1 2 " up to "29 ", too many for the label of 190 units, so it
        // shows a part that moves with the caret.
        field.Text = string.Concat(Enumerable.Range(0, 30).Select(i => $"{i} "));
        field.Activate();
        field.MoveToEnd(false);
        Assert.EndsWith("29 ", label.Text);
        // The part shown should nearly fill the label and not reach beyond it.
        Assert.InRange(label.PreferredWidth, 150, 190);
        field.MoveToStart(false);
        Assert.StartsWith("0 1 2", label.Text);

        field.LineType = EntryLines.SeveralReturnBreaks;
        // With this line type Return writes a break. The caret was at the start, so the break
        // comes first and the caret stands at 1, on the second line; Up brings it back to 0.
        Key(KeyCode.Return);
        Assert.StartsWith("\n0 1", field.Text);
        Key(KeyCode.Up);
        Assert.Equal(0, field.CaretPosition);

        // Pasted at 0, before the break. Each \r\n becomes a single \n.
        Clipboard.Text = "from\r\nanother\r\nprogram ";
        Hold(KeyCode.LeftControl, KeyCode.V);
        Assert.StartsWith("from\nanother\nprogram \n0 1", field.Text);
    }

    [Theory]
    [InlineData(KeyCode.Down, 110, 130)]
    [InlineData(KeyCode.Up, 70, 90)]
    public void Arrows_follow_the_lines_that_are_shown_whoever_measures_the_text(KeyCode arrow, int from, int to)
    {
        field.LineType = EntryLines.SeveralReturnBreaks;
        field.Text = string.Concat(Enumerable.Repeat("word ", 40));
        field.Activate();
        // The caret is put in the middle of 200 characters, and the point typed next moves it to
        // 101.
        field.CaretPosition = 100;
        Write(".");
        // Reading these sizes has the text measured as one long line, over 1000 wide, although the
        // label has 190. The arrow must still go by the wrapped lines, about twenty characters up
        // or down from 101.
        Assert.True(field.PreferredHeight > 100 && field.PreferredWidth > 1000);

        Key(arrow);

        Assert.InRange(field.CaretPosition, from, to);
    }

    [Fact]
    public void What_was_written_stays_in_one_line_and_as_it_is()
    {
        const string text = "a <b>bold</b> plan for everybody who comes along here";
        field.Text = text;
        // Shown cuts the raw text to the label's length, so this holds if the label shows an
        // unchanged beginning of the text, tags included.
        Assert.Equal(Shown(), label.Text);
        Assert.InRange(label.Text.Length, 15, 40);
        // Goes into the field and out again; afterwards the label must show the beginning as
        // before.
        Click(120, 110);
        Click(600, 600);
        Assert.Equal(Shown(), label.Text);
        var former = label.Text.Length;
        // With 100 units more, at least five more characters must appear, but still not all 53.
        // The preferred height of about 20 shows that there is one line.
        label.UiRect.SetSize(UiAxis.Horizontal, 290);
        ((UiRect)field.Transform).SetSize(UiAxis.Horizontal, 300);
        Step();
        Assert.InRange(label.Text.Length, former + 5, text.Length - 1);
        Assert.Equal(20, label.PreferredHeight, 5f);

        string Shown() => text[..label.Text.Length];
    }

    [Fact]
    public void A_pasted_text_is_told_of_once_and_no_sign_is_cut_in_two()
    {
        // The pasted text has 8 UTF-16 units. After "hello" one place is left, too few for the
        // pair, which is passed over, and the "!" still fits.
        field.CharacterLimit = 6;
        field.Activate();
        Clipboard.Text = "hello\ud83d\ude00!";
        Hold(KeyCode.LeftControl, KeyCode.V);
        Assert.Equal(["hello!"], heard);
        // Set from code, the text is cut instead of filtered: a cut at 6 would split the pair, so
        // it falls back to 5.
        field.Text = Clipboard.Text;
        Assert.Equal("hello", field.Text);

        // Zero means no limit.
        field.CharacterLimit = 0;
        field.Text = "";
        heard.Clear();
        // Typed text is told of for each sign, and a surrogate pair counts as one.
        Write("a\ud83d\ude00");
        Assert.Equal(["a", "a\ud83d\ude00"], heard);
    }

    /// <summary>A text built anew for each character needs gigabytes, and with them many seconds.</summary>
    [Fact]
    public void A_whole_book_may_be_pasted()
    {
        const int length = 100_000;
        // This kind has a rule for characters, so each one is checked and the costlier way of
        // pasting is measured.
        field.ContentType = EntryContent.Name;
        field.Activate();
        Clipboard.Text = new string('a', length);
        var before = GC.GetAllocatedBytesForCurrentThread();
        Hold(KeyCode.LeftControl, KeyCode.V);
        // Allows 1000 bytes a character, 100 MB in all. A new string for each character would
        // average 50,000 characters of two bytes and come to about 10 GB. Allocations of this
        // thread are counted, and the steps in Hold run on it.
        Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - before, 0, 1000 * length);
        Assert.Equal(length, field.Text!.Length);
    }

    [Fact]
    public void The_caret_never_stands_within_a_sign()
    {
        field.Text = string.Concat(Enumerable.Repeat("\ud83d\ude00", 60));
        field.Activate();
        // A sign takes two units, so a click at whatever place must give an even position.
        for (var x = 105; x < 160; x += 3)
        {
            Click(x, 115);
            Assert.Equal(0, field.CaretPosition % 2);
        }

        // Moves the caret from 0 to 120 in steps of 10, so the visible part is cut at different
        // places. It may not begin with the second half of a pair nor end with the first.
        for (var i = 0; i <= 60; i += 5)
        {
            field.CaretPosition = 2 * i;
            Assert.False(char.IsLowSurrogate(label.Text[0]) || char.IsHighSurrogate(label.Text[^1]));
        }

        // Position 1 lies within the first sign; the x lands behind the whole sign, at 2.
        field.CaretPosition = 1;
        Write("x");
        Assert.StartsWith("\ud83d\ude00x\ud83d", field.Text);
    }

    [Fact]
    public void The_return_key_ends_a_single_line()
    {
        var ends = new List<string>();
        // Both listeners write to one list, so the order of the two events is checked as well:
        // submit comes before end.
        field.EditEnded!.AddListener(text => ends.Add("end " + text));
        field.TextSubmitted!.AddListener(text => ends.Add("submit " + text));
        field.Activate();
        Write("done");
        Key(KeyCode.Return);
        Assert.Equal(["submit done", "end done"], ends);
        Assert.Equal(["d", "do", "don", "done"], heard);

        // Whoever opens the field again hears of one end, and what comes next is written there.
        field.EditEnded!.AddListener(_ => field.Activate());
        field.Activate();
        Key(KeyCode.Return);
        // The listener opens the field again while the end is being told, and this must not cause
        // a second end. "more" then replaces "done" instead of following it.
        Assert.Equal(["submit done", "end done"], ends[2..]);
        Write("more");
        Assert.Equal("more", field.Text);
    }

    /// <summary>
    /// Sends the whole text as one event and runs one frame, so several characters are handled in
    /// the same frame.
    /// </summary>
    static void Write(string text)
    {
        Runtime.Current.Input.Add(new InputEvent(InputKind.Text) { Text = text });
        Step();
    }

    /// <summary>
    /// Presses the keys in the given order within one frame and releases them in the next, so
    /// modifiers have to come first to be down when the last key arrives.
    /// </summary>
    static void Hold(params KeyCode[] keys)
    {
        foreach (var key in keys)
            Runtime.Current.Input.Add(new InputEvent(InputKind.Key) { Code = (int)key, IsDown = true });
        Step();
        foreach (var key in keys)
            Runtime.Current.Input.Add(new InputEvent(InputKind.Key) { Code = (int)key });
        Step();
    }
}
