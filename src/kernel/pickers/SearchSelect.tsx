/*
 * Offers a select whose options are searched page by page on the server, and a form field around
 * it. Typed text settles first, then keys an infinite query that runs while the menu is open. The
 * chosen ids live with the caller; their labels are gathered from known options, earlier picks,
 * single lookups and the current results. `SearchField` binds the same select to a form's value.
 */
import { skipToken, useInfiniteQuery, useQueries, type QueryKey } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useDebouncedValue } from "@/kit/browser/useDebouncedValue";
import { Field, splitField, type FieldProps } from "@/kit/form/Field";
import { Select, type SelectOption } from "@/kit/select/Select";
import type { SelectCommonProps } from "@/kit/select/select-props";

export interface SearchOption extends SelectOption {
  value: string;
}

/** Records that are too many to load at once. */
export interface OptionSource<Option extends SearchOption> {
  key: QueryKey;
  /** One page of what matches the trimmed text; of everything for "". Pages count from 1. */
  search(text: string, at: { offset: number; page: number }): Promise<{ options: Option[]; hasMore: boolean }>;
  /** The option of a saved value. */
  find?(value: string): Promise<Option>;
}

interface CommonProps<Option extends SearchOption> extends Omit<SelectCommonProps<SelectOption>, "options"> {
  source: OptionSource<Option>;
  /** The options of saved values, where the caller has them already. */
  known?: readonly Option[];
  /** Leaves out what can't be chosen here. */
  filter?: (option: Option) => boolean;
  /** How long after the last keystroke the search runs, in milliseconds. */
  searchDelay?: number;
}

type Choice<Option> =
  | { isMulti?: false; value: string; onChange: (value: string, option?: Option) => void }
  | { isMulti: true; value: readonly string[]; onChange: (values: string[], options: Option[]) => void };

export type SearchSelectProps<Option extends SearchOption> = CommonProps<Option> & Choice<Option>;

/** A select that the server searches. Its value is an id ("" for none), or with `isMulti` a list of them. */
export function SearchSelect<Option extends SearchOption>(props: SearchSelectProps<Option>) {
  const {
    source,
    known = [],
    filter,
    searchDelay = 300,
    isMulti: _isMulti,
    value,
    onChange: _onChange,
    ...select
  } = props;
  const { t } = useTranslation();
  const [isOpen, setOpen] = useState(false);
  const [typed, setTyped] = useState("");
  const settled = useDebouncedValue(typed.trim(), searchDelay);
  // Cleared text takes effect at once, since "" wins over the settled value. With "Bar" typed and
  // "Ba" settled, `text` is still "Ba" and `isTyping` holds until the delay has passed.
  const text = typed.trim() && settled;
  const isTyping = text !== typed.trim();

  const pages = useInfiniteQuery({
    queryKey: [...source.key, "options", text],
    queryFn: ({ pageParam }) => source.search(text, pageParam),
    initialPageParam: { offset: 0, page: 1 },
    // The next offset counts the options received: 25 from offset 0 lead to offset 25, page 2. An
    // empty page ends the list even if it claims more, or the same offset would be asked for
    // again.
    getNextPageParam: ({ options, hasMore }, _, { offset, page }) =>
      hasMore && options.length ? { offset: offset + options.length, page: page + 1 } : undefined,
    enabled: isOpen,
  });
  // What an earlier text found is not offered: Enter would choose it.
  const found = isTyping ? [] : (pages.data?.pages.flatMap((page) => page.options) ?? []);
  // Keyed by value, so a record that turns up on two pages, as when the list shifts between
  // requests, is offered once.
  const offered = new Map(found.filter((option) => filter?.(option) ?? true).map((option) => [option.value, option]));

  const [picked, setPicked] = useState<Option[]>([]);
  // Brings a single id and a list into one shape; "" drops out, so no choice means no lookup.
  const values = [value].flat().filter(Boolean);
  const atHand = (id: string) => [...known, ...picked].find((option) => option.value === id);
  // Each id keeps a query, skipped where its option is at hand, so that `lookups[place]` below
  // lines up with `values`.
  const lookups = useQueries({
    queries: values.map((id) => ({
      queryKey: [...source.key, "option", id],
      queryFn: source.find && !atHand(id) ? () => source.find!(id) : skipToken,
    })),
  });
  // An id that nothing can name still shows, as "#101" for 101, so a saved value doesn't look
  // empty.
  const chosen = values.map((id, place) => {
    const label = lookups[place]?.isLoading ? t("select.loading") : `#${id}`;
    return atHand(id) ?? lookups[place]?.data ?? offered.get(id) ?? ({ value: id, label } as Option);
  });

  function choose(options: SelectOption[]): void {
    const next = options as Option[];
    setPicked(next.filter((option) => offered.has(option.value) || atHand(option.value)));
    const ids = next.map((option) => option.value);
    // A list is reported on each change, but a single choice only if its id differs from the
    // current one; clearing reports "" and no option.
    if (props.isMulti) props.onChange(ids, next);
    else if ((ids[0] ?? "") !== value) props.onChange(ids[0] ?? "", next[0]);
  }

  const options: SelectOption[] = [...offered.values()];
  // The last row loads more or tries again. If a later page failed, `hasNextPage` still holds and
  // that page is fetched again; if the first one failed, the whole query is. During a fetch,
  // `cancelRefetch: false` keeps a second press from restarting it.
  if (!isTyping && (pages.hasNextPage || (pages.isError && !pages.isFetching))) {
    const label = pages.isFetching ? "select.loading" : pages.isError ? "select.failed" : "loadMore";
    const onPress = () => void (pages.hasNextPage ? pages.fetchNextPage({ cancelRefetch: false }) : pages.refetch());
    options.push({ value: "", label: t(label), onPress });
  }

  // `filterOptions` comes after the caller's props because the server has already matched the
  // text; filtering again could hide its results.
  return (
    <Select
      isDropdownSearchable
      {...select}
      filterOptions={false}
      options={options}
      isLoading={select.isLoading || isTyping || pages.isFetching}
      onSearchChange={setTyped}
      onOpenChange={setOpen}
      {...(props.isMulti
        ? { isMulti: true, value: chosen, onChange: choose }
        : { value: chosen[0], onChange: (option: SelectOption | null) => choose(option ? [option] : []) })}
    />
  );
}

export type SearchFieldProps<Option extends SearchOption> = FieldProps<string | string[]> &
  Omit<CommonProps<Option>, keyof FieldProps<string>> & {
    isMulti?: boolean;
    /** Told what a single choice is by now; nothing once it is cleared. */
    onPick?: (option: Option | undefined) => void;
  };

/** `SearchSelect` in a form. */
export function SearchField<Option extends SearchOption>(props: SearchFieldProps<Option>) {
  const [frame, { onPick, ...select }] = splitField<string | string[], SearchFieldProps<Option>>(props);
  return (
    <Field {...frame}>
      {({ id, value, set, leave }) => {
        // A required field can't be cleared unless the caller's own `isClearable` says otherwise.
        const bound = { isClearable: !frame.required, ...select, id, onBlur: leave, onChange: set };
        return select.isMulti ? (
          <SearchSelect<Option> {...bound} isMulti value={[value ?? []].flat()} />
        ) : (
          <SearchSelect<Option>
            {...bound}
            isMulti={false}
            value={String(value ?? "")}
            onChange={(id, option) => {
              // The form's value is set before `onPick` hears of the option.
              set(id);
              onPick?.(option);
            }}
          />
        );
      }}
    </Field>
  );
}
