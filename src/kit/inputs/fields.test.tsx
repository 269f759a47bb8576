/*
 * Renders the form fields, works them by typing, clicking, pasting and pressing keys, and checks
 * what they show and report. Many of the tests go through `renderField`, which holds the value as
 * a form would and lists each report in order, so comparing the whole list also catches a report
 * too many. The expected days and times are plain local texts without a zone.
 */
import { act, cleanup, fireEvent, render, screen } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { createRef, useState, type ReactNode } from "react";
import { expect, test, vi } from "vitest";
import { loadTexts } from "@/test/texts";
import { AutoSlugField } from "../form/AutoSlugField";
import { DatePicker } from "../date-picker/DatePicker";
import type { DateRange } from "../date-picker/date-values";
import { FileUploader } from "../files/FileUploader";
import { FormControl } from "../form/FormControl";
import { splitFigures } from "./add-tags";
import { Input } from "./Input";
import { PhoneCountryContext } from "../phone/phone-country";
import { PhoneInput } from "../phone/PhoneInput";
import { RangeSlider } from "./RangeSlider";
import { SegmentedSwitch } from "./SegmentedSwitch";
import { TagsInput, type TagsInputHandle } from "./TagsInput";
import { Textarea } from "./Textarea";
import { validators } from "../form/validators";

// Awaited at the top level, so that no test starts before the texts are there; many queries look
// for elements by their wording.
await loadTexts();
// A module is loaded once, so whatever imports these parts later gets them without waiting for the
// files.
await Promise.all([
  import("../phone/PhoneParts"),
  import("../date-picker/MomentPopup"),
  import("../date-picker/RangePopup"),
]);

/** Draws a controlled field and tells every value that it reports. */
function renderField<Value>(initial: Value, draw: (value: Value, onChange: (value: Value) => void) => ReactNode) {
  // Lies outside `Holder`, so that new renders add to the same list.
  const reported: Value[] = [];
  function Holder() {
    const [value, setValue] = useState(initial);
    return draw(value, (next) => {
      // Noted before the state changes, and also when the value is the same as before, for which
      // React would draw nothing new.
      reported.push(next);
      setValue(next);
    });
  }
  const { rerender } = render(<Holder />);
  // Rendering the same component again keeps its state. What changes is what `draw` reads from
  // outside, such as `name` in the slug tests.
  return { reported, redraw: () => rerender(<Holder />) };
}

test("a field for long texts shows them also where the browser doesn't let it grow", () => {
  // Without `field-sizing`, `Textarea` estimates its rows: 1 for the 9 characters of the first
  // line, and 105 / 40 rounded up to 3 for the second, which makes 4.
  vi.stubGlobal("CSS", { supports: () => false });
  render(<Textarea autoResize rows={1} readOnly value={`Two lines\n${"and three more ".repeat(7)}`} />);
  expect(screen.getByRole("textbox").getAttribute("rows")).toBe("4");
  vi.unstubAllGlobals();
});

test("an input is described by the frames around it, outermost first", () => {
  render(
    <FormControl hint="Outer">
      <FormControl label="Name" htmlFor="name" hint="Inner" error="Wrong">
        <Input id="name" />
      </FormControl>
    </FormControl>,
  );
  // The query checks the description itself: it throws unless a text box has this name together
  // with both hints and the error, in this order.
  const input = screen.getByRole("textbox", { name: "Name", description: "Outer Inner Wrong" });
  expect(input.getAttribute("aria-invalid")).toBe("true");
});

// Each row has the `autoComplete` given and the one expected. Browsers may fill in a saved
// password in spite of "off", so that becomes "new-password" too, while an explicit wish is kept.
test.each([
  [undefined, "new-password"],
  ["off", "new-password"],
  ["current-password", "current-password"],
])("a browser fills in no saved password that isn't asked for: %s", (autoComplete, told) => {
  render(<Input aria-label="API key" type="password" autoComplete={autoComplete} />);
  expect(screen.getByLabelText("API key").getAttribute("autocomplete")).toBe(told);
});

test("typed figures are taken apart as pasted ones are", async () => {
  const { reported } = renderField<string[]>([], (value, onChange) => (
    <TagsInput value={value} onChange={onChange} split={splitFigures} allowSpaces />
  ));
  const input = screen.getByRole<HTMLInputElement>("textbox");
  // With `allowSpaces` only Enter ends a tag, so the first line arrives whole: `splitFigures` cuts
  // it at the spaces and drops the commas behind 25 and 50, but not the one within 1,500. The
  // second line is the single piece "12,50".
  await userEvent.type(input, "25, 50, 1,500{Enter}12,50,{Enter}");
  expect(reported.at(-1)).toEqual(["25", "50", "1,500", "12,50"]);
});

test("figures keep their marks", () => {
  // The no-break space isn't one of the characters to cut at, so 1 250,00 stays whole. The "€" is
  // cut off by a plain space and dropped, having no digit.
  expect(splitFigures("12,50 €; 1\u00a0250,00\n20")).toEqual(["12,50", "1\u00a0250,00", "20"]);
  expect(splitFigures("25, 50, 1,500")).toEqual(["25", "50", "1,500"]);
});

test("of people copied from a mail program, the addresses are added", async () => {
  const { reported } = renderField<string[]>([], (value, onChange) => <TagsInput value={value} onChange={onChange} />);
  screen.getByRole("textbox").focus();
  // A single piece is left to the browser's own paste unless taking out the names has changed the
  // text.
  await userEvent.paste("Anna Berg <anna@berg.example>");
  await userEvent.paste('"Berg, Bo" <bo@berg.example>; cy@berg.example, Dana Dee <dana@berg.example>');
  // Dropped, or typed on a phone, whose keyboard doesn't tell its keys.
  fireEvent.change(screen.getByRole("textbox"), { target: { value: "Eve Ek <eve@berg.example>" } });
  // The text came in without a paste event, so it is taken apart only now, on Enter.
  await userEvent.keyboard("{Enter}");
  expect(reported.at(-1)).toEqual(["anna", "bo", "cy", "dana", "eve"].map((name) => `${name}@berg.example`));
});

test("tags are added by key, paste and handle, without repeats or refused ones", async () => {
  const handle = createRef<TagsInputHandle>();
  const validateTag = (tag: string) => (tag.length < 3 ? `${tag} is too short` : undefined);
  const { reported } = renderField(["VIP"], (value, onChange) => (
    <TagsInput ref={handle} value={value} onChange={onChange} validateTag={validateTag} />
  ));
  const input = screen.getByRole<HTMLInputElement>("textbox");
  // The space ends a tag as Enter does. It adds "crew" and skips "vip", which is there in
  // capitals; Enter then finds "x" too short and leaves it in the input.
  await userEvent.type(input, "vip,crew x{Enter}");
  expect(input.value).toBe("x");
  // Takes the place of the "x": "press" is added once, "PRESS" is a repeat, and only the refused
  // "ab" stays behind.
  await userEvent.paste("ab, press;PRESS");
  screen.getByText("ab is too short");
  expect(input.value).toBe("ab");
  await userEvent.clear(input);
  await userEvent.type(input, "band");
  // This call comes from outside the page's events, so `act` has to wait for it and let React draw
  // the result.
  await act(() => handle.current!.commitPendingTag());
  await userEvent.click(screen.getByRole("button", { name: "Remove crew" }));
  // `String` joins the tags of each report with commas. The refused "x" has left no report.
  expect(reported.map(String)).toEqual(["VIP,crew", "VIP,crew,press", "VIP,crew,press,band", "VIP,press,band"]);
});

test("a slug follows a new name until the user has been there, unless it was another one from the start", async () => {
  let name = "Old name";
  // "kept" isn't the slug of "Old name", so it counts as chosen by hand, and a new name leaves it
  // alone.
  const own = renderField("kept", (value, onChange) => (
    <AutoSlugField value={value} onChange={onChange} suggestion={name} />
  ));
  name = "New name";
  own.redraw();
  expect(own.reported).toEqual([]);
  // Takes the first field away, as the queries below expect a single text box.
  cleanup();

  name = "Old name";
  // This value is just what the name gives, so the slug goes along with the next name.
  const { reported, redraw } = renderField("old-name", (value, onChange) => (
    <AutoSlugField value={value} onChange={onChange} suggestion={name} />
  ));
  name = "Café & Søn";
  redraw();
  // From the focus on, the slug is the user's, and "Third" changes nothing.
  fireEvent.focus(screen.getByRole("textbox"));
  name = "Third";
  redraw();
  // Typed text keeps its capitals and loses its "é", while the suggestion above was put in small
  // letters with "é" turned into "e".
  fireEvent.change(screen.getByRole("textbox"), { target: { value: "My  Night/é!" } });
  expect(reported).toEqual(["cafe-son", "My-Night"]);
});

test("a slug follows on after one that was too long for the form", async () => {
  let name = "Night";
  // Stands for a form that takes no slug of 10 or more characters: a longer one is neither noted
  // nor stored.
  const { reported, redraw } = renderField("", (value, onChange) => (
    <AutoSlugField value={value} onChange={(slug) => slug.length < 10 && onChange(slug)} suggestion={name} />
  ));
  // The loop assigns to the outer `name`, which `draw` reads. The long name's slug is turned down
  // and the value stays "night", and still "Songs" has to be followed.
  for (name of ["Night of a thousand songs", "Songs"]) redraw();
  expect(reported).toEqual(["night", "songs"]);
});

test("a slug is tidied once a phone's keyboard has put its word together", () => {
  const { reported } = renderField("", (value, onChange) => <AutoSlugField value={value} onChange={onChange} />);
  const input = screen.getByRole("textbox");
  // While a word is being put together, the text is passed on as it is. Only the end of it tidies
  // "für" to "fr", hence two reports.
  fireEvent.input(input, { target: { value: "für" }, isComposing: true });
  fireEvent.compositionEnd(input);
  expect(reported).toEqual(["für", "fr"]);
});

test("a phone number is typed as at home, or with the dial code of another country", async () => {
  const { reported } = renderField("", (value, onChange) => <PhoneInput value={value} onChange={onChange} />);
  const input = await screen.findByRole("textbox");
  // The leading 0 belongs to the number as dialled at home and gives way to +44.
  await userEvent.type(input, "07700 900123");
  expect(reported.at(-1)).toBe("+447700900123");
  await userEvent.clear(input);
  // A typed dial code changes the country as well, which the selector then shows.
  await userEvent.type(input, "+353 15550123");
  expect(reported.at(-1)).toBe("+35315550123");
  const country = screen.getByRole("combobox", { name: "Country" });
  expect(country.textContent).toContain("+353");
  await userEvent.click(country);
  await userEvent.keyboard("germ{Tab}");
  expect(country.textContent).toContain("+49");
});

test("a phone number stays as it is while a Japanese keyboard puts it together", async () => {
  const { reported } = renderField("", (value, onChange) => <PhoneInput value={value} onChange={onChange} />);
  const input = await screen.findByRole<HTMLInputElement>("textbox");
  // The input keeps the full-width digits, since changing them now would disturb the keyboard,
  // while the report already has plain ones. Leaving the field tidies what it shows.
  fireEvent.input(input, { target: { value: "０７７００９００１２３" }, isComposing: true });
  expect([input.value, reported.at(-1)]).toEqual(["０７７００９００１２３", "+447700900123"]);
  fireEvent.blur(input);
  expect(input.value).toBe("7700 900123");
});

test("an empty phone number is of the country around it, until somebody types in it", async () => {
  const onChange = vi.fn();
  const draw = (country: string) => (
    <PhoneCountryContext value={country}>
      <PhoneInput onChange={onChange} />
    </PhoneCountryContext>
  );
  // No value is passed, so the country can only come from the context: +353 first, then +49 after
  // the change.
  const { rerender } = render(draw("IE"));
  await screen.findByText(/\+353/);
  rerender(draw("DE"));
  await userEvent.type(screen.getByRole("textbox"), "030 123456");
  expect(onChange).toHaveBeenLastCalledWith("+4930123456", true);
  // Emptying the field doesn't bring back its first state: somebody has typed in it, so it stays
  // with +49 although the context says IE again.
  await userEvent.clear(screen.getByRole("textbox"));
  rerender(draw("IE"));
  expect(screen.getByRole("combobox", { name: "Country" }).textContent).toContain("+49");
});

test("a day text stays a day text, and a half-typed year changes nothing and is named", async () => {
  // The value has no time, and neither may the report have one.
  const { reported } = renderField("2024-05-01", (value, onChange) => (
    <DatePicker showTimeSelect={false} value={value} onChange={onChange} />
  ));
  const field = screen.getByRole<HTMLInputElement>("combobox");
  await userEvent.click(field);
  await userEvent.click(await screen.findByRole("button", { name: / 9 May 2024/ }));
  // The year is unfinished, so nothing is reported, the field goes back to 9 May, and the message
  // quotes what was typed.
  fireEvent.change(field, { target: { value: "10/05/20" } });
  await userEvent.keyboard("{Enter}");
  expect(reported).toEqual(["2024-05-09"]);
  expect(field.value).toBe("9 May 2024");
  expect(screen.getByRole("alert").textContent).toContain("“10/05/20” isn't a date");

  await userEvent.click(field);
  await screen.findByRole("dialog");
  // Nothing has been typed since the popup opened, so Enter just closes it.
  await userEvent.keyboard("{Enter}");
  expect(screen.queryByRole("dialog")).toBeNull();
});

test("a time typed above the calendar counts as it is meant, and stays for correction where it can't be read", async () => {
  const { reported } = renderField("2024-05-01T20:00:00", (value, onChange) => (
    <DatePicker value={value} onChange={onChange} />
  ));
  const field = screen.getByRole("combobox");
  await userEvent.click(field);
  const time = await screen.findByRole<HTMLInputElement>("textbox", { name: "Time" });
  await userEvent.clear(time);
  // Can't be read as a time: the text stays in the box, and nothing is reported.
  await userEvent.type(time, "7 in the morning{Enter}");
  expect([time.value, reported]).toEqual(["7 in the morning", []]);
  await userEvent.clear(time);
  // Other ways of writing a time are understood, and the box then shows the usual one.
  await userEvent.type(time, "8h30{Enter}");
  expect([time.value, reported]).toEqual(["08:30", ["2024-05-01T08:30:00"]]);
  // A time alone in the main field changes the time and leaves the day at 1 May.
  fireEvent.change(field, { target: { value: "21:15" } });
  await userEvent.type(field, "{Enter}");
  expect(reported.at(-1)).toBe("2024-05-01T21:15:00");
});

test("whoever tabs from a picked day on to its time replaces it by typing", async () => {
  const { reported } = renderField("2024-05-01T20:00:00", (value, onChange) => (
    <DatePicker value={value} onChange={onChange} />
  ));
  await userEvent.keyboard("{Tab}{Enter}");
  // The focus moves to the chosen day only after the popup has opened; keys sent earlier would go
  // to another element.
  await vi.waitFor(() => expect(screen.getByRole("button", { name: / 1 May 2024/ })).toBe(document.activeElement));
  // Enter picks the day again, and two tabs lead to the time. Tabbing into an input selects its
  // text, so "8:00" replaces the time instead of being added to it.
  await userEvent.keyboard("{Enter}{Tab}{Tab}8:00{Enter}");
  expect(reported.at(-1)).toBe("2024-05-01T08:00:00");
});

test("a time picked before any day is the event's for its doors, and not today's", async () => {
  const { reported } = renderField("", (value, onChange) => (
    <DatePicker usualTime="2024-05-12 20:00:00" value={value} onChange={onChange} />
  ));
  await userEvent.click(screen.getByRole("combobox"));
  await userEvent.type(await screen.findByRole("textbox", { name: "Time" }), "8:00{Enter}");
  expect(reported).toEqual(["2024-05-12T08:00:00"]);
});

test("a day has its usual time until one is picked, which goes along to other days, also at midnight", async () => {
  const { reported } = renderField("", (value, onChange) => (
    <DatePicker usualTime="10:00" calendarLocale="en-US" value={value} onChange={onChange} />
  ));
  const field = screen.getByRole("combobox");
  await userEvent.click(field);
  // "3:00" is taken as the afternoon here. "12 AM" is a picked time like any other, so 15 May gets
  // midnight and not the usual 10:00.
  for (const typed of ["5/12/2024", "3:00", "5/14/2024", "12 AM", "5/15/2024", "5/16/2024 10:00 AM", "11 PM"]) {
    fireEvent.change(field, { target: { value: typed } });
    await userEvent.keyboard("{Enter}");
  }
  expect(reported).toEqual(
    ["12T10:00", "12T15:00", "14T15:00", "14T00:00", "15T00:00", "16T10:00", "16T23:00"].map(
      (at) => `2024-05-${at}:00`,
    ),
  );
});

test("a day that came with a time goes with it, and one that was picked stays", async () => {
  const { reported } = renderField("", (value, onChange) => (
    <DatePicker usualDay="2024-05-12 20:00:00" value={value} onChange={onChange} />
  ));
  const field = screen.getByRole("combobox");
  await userEvent.click(field);
  // Replaces the time in the popup and confirms it with Enter.
  const type = async (typed: string) => {
    const time = await screen.findByRole("textbox", { name: "Time" });
    await userEvent.clear(time);
    await userEvent.type(time, `${typed}{Enter}`);
  };
  await type("23:30");
  // Half past midnight belongs to the evening of the 12th and so falls on the 13th; going back to
  // 23:30 returns to the 12th.
  await type("00:30");
  fireEvent.change(field, { target: { value: "23:30" } });
  await userEvent.type(field, "{Enter}");
  await userEvent.click(field);
  await userEvent.click(await screen.findByRole("button", { name: / 14 May 2024/ }));
  // The 14th was picked by hand, so the same time now stays on it.
  await type("00:30");
  expect(reported).toEqual(
    ["12T23:30", "13T00:30", "12T23:30", "14T23:30", "14T00:30"].map((at) => `2024-05-${at}:00`),
  );
});

test.each([
  ["an event's end", { isEnd: true, usualDay: "2024-05-12 20:00:00" }],
  ["the end of its sales", { isEnd: true, wholeEnd: "2024-05-13 03:00:00" }],
  ["the start of its late price", { usualTime: "2024-05-12 20:00:00" }],
])("%s that is half an hour before midnight, and no longer at midnight, is on the evening before", async (_, props) => {
  const { reported } = renderField("2024-05-13T00:00:00", (value, onChange) => (
    <DatePicker {...props} value={value} onChange={onChange} />
  ));
  const field = screen.getByRole("combobox");
  await userEvent.click(field);
  // On the 13th this would be almost a day later than the midnight before; half an hour earlier is
  // meant, which is on the 12th.
  fireEvent.change(field, { target: { value: "23:30" } });
  await userEvent.keyboard("{Enter}");
  expect(reported).toEqual(["2024-05-12T23:30:00"]);
});

test("an end goes with its time across midnight, but not from a day that is picked first", async () => {
  const { reported } = renderField("2024-05-12T23:00:00", (value, onChange) => (
    <DatePicker isEnd usualDay="2024-05-12T19:00:00" value={value} onChange={onChange} />
  ));
  const field = screen.getByRole("combobox");
  await userEvent.click(field);
  await userEvent.click(await screen.findByRole("button", { name: / 13 May 2024/ }));
  await userEvent.click(field);
  // After the 13th was picked, "1 AM" stays on it. The times that follow cross midnight again:
  // 23:30 goes back to the 12th, and half past midnight forward to the 13th. "24:00" written with
  // a date is the end of that day, so the last entry is the 14th at 00:00.
  for (const typed of ["1 AM", "23:30", "0 Uhr 30", "24:00", "13.5.2024 24:00"]) {
    fireEvent.change(field, { target: { value: typed } });
    await userEvent.keyboard("{Enter}");
  }
  expect(reported).toEqual(
    ["13T23:00", "13T01:00", "12T23:30", "13T00:30", "13T00:00", "14T00:00"].map((at) => `2024-05-${at}:00`),
  );
});

// Each row has a name, the start, the end so far, the typed time and the end expected; year and
// month are added below. Without AM or PM the start helps to decide: 7:45 after a start at 19:00
// is 19:45, but 2:00 after 18:00 is the next morning.
test.each([
  ["a session in the evening", "12T19:00", "", "7:45", "12T19:45"],
  ["one after midnight", "12T00:30", "", "1:15", "12T01:15"],
  ["a night", "12T18:00", "", "2:00", "13T02:00"],
  ["a night that goes on", "12T18:00", "12T23:00", "3:00", "13T03:00"],
  ["a session that was moved into the evening", "12T19:00", "12T11:00", "7:45", "12T19:45"],
  ["a festival, on its third day", "10T20:00", "12T23:00", "5:00", "12T17:00"],
  ["what starts without a time", "12T00:00:00", "", "5:00", "12T17:00"],
  ["what goes on all day", "12", "", "6:00", "12T18:00"],
])(
  "where clocks count to 12, the end of %s is in the half of the day that is meant",
  async (_, start, end, typed, at) => {
    // Once into the field itself and once into the time box of its popup, which must understand a
    // time alike.
    for (const name of ["End", "Time"]) {
      // An empty end stays an empty text, as `&&` returns it unchanged.
      const { reported } = renderField(end && `2024-05-${end}:00`, (value, onChange) => (
        <DatePicker
          isEnd
          ariaLabel="End"
          calendarLocale="en-US"
          usualDay={`2024-05-${start}`}
          value={value}
          onChange={onChange}
        />
      ));
      await userEvent.click(screen.getByRole("combobox", { name: "End" }));
      await screen.findByRole("textbox", { name: "Time" });
      fireEvent.change(screen.getByLabelText(name), { target: { value: typed } });
      await userEvent.type(screen.getByLabelText(name), "{Enter}");
      expect(reported).toEqual([`2024-05-${at}:00`]);
      // Without this, the second round would find two fields with the same label.
      cleanup();
    }
  },
);

test("an end that is a time alone is on the day of its start, not on the last one of the whole", async () => {
  const { reported } = renderField("", (value, onChange) => (
    <DatePicker isEnd usualDay="2024-05-02T18:00" wholeEnd="2024-05-13 03:00:00" value={value} onChange={onChange} />
  ));
  const field = screen.getByRole("combobox");
  await userEvent.click(field);
  // The time alone goes on 2 May, the day of the start. The day typed after it is the last one of
  // the whole and takes its 03:00, not the 21:00 before it.
  for (const typed of ["21:00", "13 May 2024"]) {
    fireEvent.change(field, { target: { value: typed } });
    await userEvent.keyboard("{Enter}");
  }
  expect(reported).toEqual(["2024-05-02T21:00:00", "2024-05-13T03:00:00"]);
});

test("where only what is to come can be chosen, 0:00 is tonight's midnight, and a time that is over is refused", async () => {
  // Months count from 0, so this is 12 May, 10:00.
  const now = new Date(2024, 4, 12, 10);
  const { reported } = renderField("2024-05-12T12:00:00", (value, onChange) => (
    <DatePicker isToCome minDate={now} filterTime={(moment) => moment > now} value={value} onChange={onChange} />
  ));
  const field = screen.getByRole("combobox");
  await userEvent.click(field);
  // Midnight at the start of the 12th is over, so "0:00" becomes the 13th. "12 May 2024 9:00"
  // names its day and can't be moved: it is refused with a message and not reported.
  for (const typed of ["0:00", "12 May 2024 9:00"]) {
    fireEvent.change(field, { target: { value: typed } });
    await userEvent.keyboard("{Enter}");
  }
  expect(reported).toEqual(["2024-05-13T00:00:00"]);
  screen.getByText("12 May 2024 09:00 can't be chosen here.");
});

test("limits only limit: a time alone is on the field's usual day, after the first one that can be chosen", async () => {
  const first = new Date(2024, 4, 10, 12);
  const { reported } = renderField("", (value, onChange) => (
    <DatePicker
      minDate={first}
      filterTime={(moment) => moment.getHours() > 5}
      usualDay="2024-05-12"
      value={value}
      onChange={onChange}
    />
  ));
  const field = screen.getByRole("combobox");
  await userEvent.click(field);
  // The limits would allow 9:00 on the 11th already, but they don't choose the day: that comes
  // from `usualDay`.
  fireEvent.change(field, { target: { value: "9:00" } });
  await userEvent.keyboard("{Enter}");
  expect(reported).toEqual(["2024-05-12T09:00:00"]);
});

test("a night that begins at midnight instead of at eleven is still the same one, unless its day was picked", async () => {
  const { reported } = renderField("2024-05-12T23:00:00", (value, onChange) => (
    <DatePicker isStart value={value} onChange={onChange} />
  ));
  const field = screen.getByRole("combobox");
  await userEvent.click(field);
  // The first "0:00" goes on to the 13th. Once "12 May 2024" has been typed, the same text stays
  // on the 12th. After the 23:00 that follows, "0:30" crosses midnight again.
  for (const typed of ["0:00", "23:00", "12 May 2024", "0:00", "23:00", "0:30", "23:00"]) {
    fireEvent.change(field, { target: { value: typed } });
    await userEvent.keyboard("{Enter}");
  }
  expect(reported).toEqual(
    ["13T00:00", "12T23:00", "12T23:00", "12T00:00", "12T23:00", "13T00:30", "12T23:00"].map(
      (at) => `2024-05-${at}:00`,
    ),
  );
});

test("a day on which something ends counts until its last minute, and keeps a time that was picked", async () => {
  const { reported } = renderField("", (value, onChange) => (
    <DatePicker isEnd wholeEnd="2024-05-12 22:30:00" value={value} onChange={onChange} />
  ));
  const field = screen.getByRole("combobox");
  await userEvent.click(field);
  // A day without a time ends at 23:59, or at 22:30 where it is the last day of the whole. The "9"
  // after 10 May is an hour, and as a picked time it goes along to 11 May.
  for (const typed of ["9 May 2024", "12 May 2024", "8 May 2024", "9 May 2024 23:59", "10 May 2024 9", "11 May 2024"]) {
    fireEvent.change(field, { target: { value: typed } });
    await userEvent.keyboard("{Enter}");
  }
  expect(reported).toEqual([
    "2024-05-09T23:59:00",
    "2024-05-12T22:30:00",
    "2024-05-08T23:59:00",
    "2024-05-09T23:59:00",
    "2024-05-10T09:00:00",
    "2024-05-11T09:00:00",
  ]);
});

test("a range is reported only whole, and in order", async () => {
  const { reported } = renderField<DateRange>([new Date(2024, 4, 1), new Date(2024, 4, 2)], (range, onChange) => (
    <DatePicker selectsRange range={range} onChange={onChange} />
  ));
  await userEvent.click(screen.getByRole("combobox"));
  // The first click reports nothing, as half a range is none. The second day is the earlier one,
  // and the report puts the two in order.
  await userEvent.click(await screen.findByRole("button", { name: / 20 May 2024/ }));
  await userEvent.click(screen.getByRole("button", { name: / 10 May 2024/ }));
  expect(reported).toEqual([[new Date(2024, 4, 10), new Date(2024, 4, 20)]]);
});

test("a dropped file of the wrong type is refused with a message", () => {
  const onFileSelect = vi.fn();
  render(<FileUploader accept={["image/*", ".pdf"]} onFileSelect={onFileSelect} />);
  const drop = (file: File) =>
    fireEvent.drop(screen.getByLabelText(/Drop a file/), { dataTransfer: { files: [file] } });
  // These files have no type of their own, so only the ending of the name can decide.
  drop(new File([], "run.exe"));
  screen.getByText(/run.exe is not a type/);
  // Capitals in the ending don't matter, and a file that is accepted takes the message away.
  drop(new File([], "Plan.PDF"));
  expect(onFileSelect.mock.calls.map(([file]) => file.name)).toEqual(["Plan.PDF"]);
  expect(screen.queryByText(/is not a type/)).toBeNull();
});

test("a slider's keys step from where it is, within its ends", async () => {
  const { reported } = renderField(3, (value, onChange) => (
    <RangeSlider max={100} step={5} value={value} onChange={onChange} />
  ));
  await userEvent.tab();
  // The steps count from 3, not from multiples of 5: one step gives 8, a page adds 50 and gives
  // 58, the next would be 108 and stops at 100, and Home goes to 0.
  await userEvent.keyboard("{ArrowRight}{PageUp}{PageUp}{Home}");
  expect(reported).toEqual([8, 58, 100, 0]);
});

test("a disabled segment can be reached and not chosen", async () => {
  const options = [
    { value: "a", label: "A" },
    { value: "b", label: "B", disabled: true },
  ];
  const { reported } = renderField("a", (value, onChange) => (
    <SegmentedSwitch options={options} value={value} onChange={onChange} />
  ));
  // The first Enter reports "a" although it is chosen already. The second Tab reaches B, where
  // Enter reports nothing.
  await userEvent.keyboard("{Tab}{Enter}{Tab}{Enter}");
  expect(document.activeElement?.textContent).toBe("B");
  expect(reported).toEqual(["a"]);
});

// Each row has a check with values that it must accept and values that it must refuse. An empty
// text passes the minimum, as missing values are left to `required`, for which 0 counts as filled
// in.
test.each([
  ["required", validators.required(), [0, "a"], ["", "  ", null, []]],
  ["e-mail", validators.compose(validators.required(), validators.email()), ["a@b.example"], ["", "a@b"]],
  ["minimum", validators.minNumber(1), ["", 1, "2.5"], [0, "many"]],
  ["address", validators.webAddress(), ["https://a.example/x"], ["a.example", "javascript:alert(1)"]],
  ["short address", validators.webAddress({ isSchemeOptional: true }), ["a.example:8080/x"], ["word", "data:a.b"]],
  ["image", validators.imageAddress(), ["/media/a.png", "https://a.example/a"], ["//a.example", "blob:x"]],
])("the %s check", (_, check, good, bad) => {
  // A check returns something truthy as its objection, so `filter` keeps what was refused: none of
  // the good values, and the bad ones complete.
  expect(good.filter(check)).toEqual([]);
  expect(bad.filter(check)).toEqual(bad);
});
