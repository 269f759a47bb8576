/*
 * Checks the select from the outside, through roles, keys and presses, and the debounced server
 * search through its hook. Most cases pass a fixed `value`, so a choice shows up in the calls of
 * `onChange` but not in the field. That is why several expectations list single choices where a
 * real form would add them up.
 */
import { act, fireEvent, render, renderHook, screen } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { afterEach, expect, test, vi } from "vitest";
import { loadTexts } from "@/test/texts";
import { Select, type SelectOption } from "./Select";
import { useAsyncSearch } from "./useAsyncSearch";

// The queries by name, such as "Remove Jazz", need the translated texts to be there before the
// first render.
await loadTexts();
// Runs after a failed test as well, so fake timers can't leak into the next one.
afterEach(() => void vi.useRealTimers());

const rock = { value: 1, label: "Rock" };
const jazz = { value: 4, label: "Jazz" };
/**
 * Rock at 1 and Jazz at 4 are the two that can be chosen; a header or a disabled option stands at
 * each other index.
 */
const options: SelectOption[] = [
  { value: "loud", label: "Loud", isGroupHeader: true },
  rock,
  { value: 2, label: "Pop", disabled: true },
  { value: "quiet", label: "Quiet", isGroupHeader: true },
  jazz,
];

test("the keys pass over headers and disabled options, and a press doesn't reach the row around", async () => {
  const [onChange, onRow] = [vi.fn(), vi.fn()];
  render(
    <div role="presentation" onClick={onRow}>
      <Select options={options} onChange={onChange} />
    </div>,
  );
  await userEvent.click(screen.getByRole("combobox"));
  await userEvent.click(screen.getByRole("option", { name: "Pop" }));
  // Home lands on Rock, and ArrowDown goes past Pop and the header Quiet to Jazz. The press on Pop
  // before it has left the menu open and reported nothing.
  await userEvent.keyboard("{Home}{ArrowDown}{Enter}");
  expect(onChange.mock.calls).toEqual([[jazz]]);
  expect(onRow).not.toHaveBeenCalled();
  expect(screen.queryByRole("listbox")).toBeNull();
});

test("a search opens at its minimum length, drops empty groups, and Escape brings the choice back", async () => {
  // The value isn't among the options, as after an earlier server search, so its label has to come
  // from the value itself.
  render(<Select isSearchable minSearchLength={2} options={options} value={{ value: 9, label: "Earlier find" }} />);
  const field = screen.getByRole<HTMLInputElement>("combobox");
  await userEvent.clear(field);
  await userEvent.keyboard("r");
  // One letter is still below the minimum of two.
  expect(screen.queryByRole("listbox")).toBeNull();
  await userEvent.keyboard("o");
  // The header Loud stays because Rock matches under it; Quiet goes together with Jazz.
  expect(screen.getByRole("listbox").textContent).toBe("LoudRock");
  await userEvent.keyboard("{Escape}");
  expect(field.value).toBe("Earlier find");
});

test("Enter takes the option that begins as typed before those that only have the word", async () => {
  const onChange = vi.fn();
  // Both names contain "nether", but the one that begins with it comes second, so taking the first
  // in the list would fail.
  const countries = ["Caribbean Netherlands", "Netherlands"].map((label) => ({ value: label, label }));
  const select = (found: SelectOption[]) => (
    <Select isSearchable filterOptions={false} options={found} onChange={onChange} />
  );
  const { rerender } = render(select(countries));
  await userEvent.type(screen.getByRole("combobox"), "nether{Enter}");
  await userEvent.type(screen.getByRole("combobox"), "nether");
  // The answer changes its order after the typing, which moves the better match from index 1 to 0.
  // The choice has to follow the match and not the index.
  rerender(select(countries.toReversed()));
  await userEvent.keyboard("{Enter}");
  expect(onChange.mock.calls).toEqual([[countries[1]], [countries[1]]]);
});

test("Enter takes the person with the typed surname before one who only has its letters", async () => {
  const onChange = vi.fn();
  // "Ashlee" has the letters "lee" too and stands first, but at the end of a word.
  const people = ["Ashlee Wong", "Bruce Lee"].map((label) => ({ value: label, label }));
  render(<Select isSearchable options={people} onChange={onChange} />);
  await userEvent.type(screen.getByRole("combobox"), "lee{Enter}");
  expect(onChange.mock.lastCall).toEqual([people[1]]);
});

// Each row gives the title, the props, the keys and the arguments of the last `onChange`;
// undefined means that it wasn't called.
test.each([
  ["what was searched", { isSearchable: true }, "ja{Tab}", [jazz]],
  ["nothing for a name that may be new", { isSearchable: true, keepsTyped: true }, "ja{Tab}", undefined],
  ["what the arrows reached", {}, "{Enter}{ArrowDown}{Tab}", [jazz]],
  ["a typed name whose typo was taken back", { isClearable: true }, "jx{Backspace}azz{Tab}", [jazz]],
  ["a typed name with its blanks", {}, "people who{Tab}", [{ value: 6, label: "People who came" }]],
  ["nothing that was only shown, also by a held Enter", {}, "{Enter>4/}{Tab}", undefined],
  ["what was typed among several", { isMulti: true }, "ja{Tab}", [[jazz]]],
  ["nothing that was only looked at among several", { isMulti: true }, "{Enter}{ArrowDown}{Tab}", undefined],
])("Tab takes %s", async (_, search, keys, taken) => {
  const onChange = vi.fn();
  // The values go on from 5, so "People who came" is 6. The two labels share their first word, so
  // the blank and what follows it must count.
  const people = ["People on the list", "People who came"].map((label, index) => ({ value: 5 + index, label }));
  render(<Select {...search} options={[...options, ...people]} onChange={onChange} />);
  // The Tab in front brings the focus into the field; the one at the end of `keys` is the one
  // under test.
  await userEvent.keyboard(`{Tab}${keys}`);
  expect(onChange.mock.lastCall).toEqual(taken);
  // There is nothing else to focus, so leaving the field ends at the body.
  expect(document.activeElement).toBe(document.body);
});

test("Tab waits for what the server finds", async () => {
  const onChange = vi.fn();
  const list = { isSearchable: true, filterOptions: false, onChange };
  const { rerender } = render(<Select {...list} options={[]} isLoading />);
  // The second Tab comes while the list is empty and loading, so it is held back and the focus
  // stays.
  await userEvent.keyboard("{Tab}ja{Tab}");
  rerender(<Select {...list} options={[jazz]} />);
  // With Jazz there, the same key now takes it and leaves.
  await userEvent.keyboard("{Tab}");
  expect(onChange.mock.lastCall).toEqual([jazz]);
  expect(document.activeElement).toBe(document.body);
});

test("Tab goes on to the next field, past what clears the choice, which Delete does, too", async () => {
  const onChange = vi.fn();
  render(
    <>
      <Select isClearable options={options} value={rock} onChange={onChange} />
      <input />
    </>,
  );
  // One Tab to the select and one to the input after it. If the clear button were a stop, the text
  // would be typed at it and its blank would press it.
  await userEvent.keyboard("{Tab}{Tab}first a blank");
  expect(document.activeElement).toHaveProperty("value", "first a blank");
  expect(onChange).not.toHaveBeenCalled();
  await userEvent.keyboard("{Shift>}{Tab}{/Shift}{Delete}");
  expect(onChange).toHaveBeenCalledWith(null);
});

test("a name that is typed at a chip is searched for, and its blank doesn't take the chip away", async () => {
  const onChange = vi.fn();
  const people = { value: 6, label: "People who came" };
  render(<Select isMulti isSearchable options={[rock, people]} value={[rock]} onChange={onChange} />);
  // Tab stops at the chip's remove button first. The first letter has to move the focus to the
  // field, so that the later blank is typed there.
  await userEvent.keyboard("{Tab}people who{Enter}");
  expect(onChange.mock.calls).toEqual([[[rock, people]]]);
});

test("whoever ticks several by typing can go on at once, take the last one back, and goes on after a chip's own button", async () => {
  const onChange = vi.fn();
  const field = (value: SelectOption[]) => <Select isMulti options={options} value={value} onChange={onChange} />;
  const { rerender } = render(field([]));
  // "ja" follows at once, well within the time in which letters are joined, so this fails if the
  // choice of Rock doesn't empty the remembered "ro".
  await userEvent.keyboard("{Tab}ro{Enter}ja{Enter}");
  expect(onChange.mock.calls).toEqual([[[rock]], [[jazz]]]);
  rerender(field([rock, jazz]));
  // The letters before it led to a choice and are forgotten, so Backspace takes the last chip and
  // not a letter.
  await userEvent.keyboard("{Backspace}");
  expect(onChange.mock.lastCall).toEqual([[rock]]);
  await userEvent.click(screen.getByRole("button", { name: "Remove Jazz" }));
  expect(document.activeElement).toBe(screen.getByRole("combobox"));
});

test("a second Enter after the choice doesn't send the form around it", async () => {
  const onSubmit = vi.fn();
  render(
    <form onSubmit={onSubmit}>
      <Select isSearchable options={options} value={jazz} />
    </form>,
  );
  // The first Enter opens, the second chooses and closes, the third opens again. None of them may
  // reach the form.
  await userEvent.keyboard("{Tab}{Enter}{Enter}{Enter}");
  expect(onSubmit).not.toHaveBeenCalled();
});

test("the last event of a scroll before the press leaves the menu open; a scroll after it closes it", async () => {
  render(<Select options={options} />);
  fireEvent.click(screen.getByRole("combobox"));
  // Comes within the same frame as the press, like the tail of a scroll that was still running.
  fireEvent.scroll(document);
  // Throws when there is no list, so it is a check of its own.
  screen.getByRole("listbox");
  await act(() => new Promise(requestAnimationFrame));
  fireEvent.scroll(document);
  expect(screen.queryByRole("listbox")).toBeNull();
});

test("a multiple select stays open, and Backspace removes its last chip", async () => {
  const onChange = vi.fn();
  render(<Select isMulti options={options} value={[rock]} onChange={onChange} />);
  await userEvent.click(screen.getByRole("combobox"));
  await userEvent.click(screen.getByRole("option", { name: "Jazz" }));
  screen.getByRole("listbox");
  await userEvent.keyboard("{Backspace}");
  // The value is still just Rock when Backspace comes, so the second call is an empty list and not
  // Rock alone.
  expect(onChange.mock.calls).toEqual([[[rock, jazz]], [[]]]);
});

test.each([
  ["field", { isSearchable: true }],
  ["menu", { isDropdownSearchable: true }],
])("one choice after another is searched for afresh in the %s of a select that stays open", async (_, search) => {
  const onChange = vi.fn();
  render(<Select {...search} closeMenuOnSelect={false} options={options} value={null} onChange={onChange} />);
  await userEvent.click(screen.getByRole("combobox"));
  // After Rock is chosen its text stays selected, so "jazz" replaces it instead of making
  // "rockjazz".
  await userEvent.keyboard("rock{Enter}jazz{Enter}");
  // A press into the field must keep that selection, or the next word would be added to "jazz".
  await userEvent.click(document.activeElement!);
  await userEvent.keyboard("rock{Enter}");
  expect(onChange.mock.calls).toEqual([[rock], [jazz], [rock]]);
});

test("a server search waits for a pause, and an overtaken answer is dropped", async () => {
  vi.useFakeTimers();
  // Holds each search open under its query, so the test decides in which order the answers come.
  const answers = new Map<string, (found: string[]) => void>();
  const { result } = renderHook(() =>
    useAsyncSearch({
      searchFn: (query) => new Promise<string[]>((resolve) => answers.set(query, resolve)),
      transformFn: (label) => ({ value: label, label }),
    }),
  );
  // "ha" gets its full 300 ms and still sends nothing; "har" is replaced 1 ms before its pause
  // ends.
  for (const [query, pause] of [
    ["ha", 300],
    ["har", 299],
    ["harb", 300],
    ["harbour", 300],
  ] as const) {
    act(() => result.current.setSearchValue(query));
    await act(() => vi.advanceTimersByTimeAsync(pause));
  }
  expect([...answers.keys()]).toEqual(["harb", "harbour"]);
  // The newer search is answered first. The late answer to "harb" must not replace it.
  await act(async () => answers.get("harbour")?.(["new"]));
  await act(async () => answers.get("harb")?.(["old"]));
  expect(result.current.options.map(({ label }) => label)).toEqual(["new"]);
});
