/*
 * Lets a form choose who takes kit, either by searching the event's people or by typing a name.
 * Both ways write the same `holder` value: a found person carries an id, a typed one only a name
 * with the kind "person". Switching between them clears the value and swaps the input, which then
 * gets the focus.
 */
import { useEffect, useRef, useState } from "react";
import { SearchSelect, type OptionSource, type SearchOption } from "@/kernel/pickers/SearchSelect";
import { Button } from "@/kit/actions/Button";
import { Field } from "@/kit/form/Field";
import { Input } from "@/kit/inputs/Input";
import { useLostPropertyLabels } from "../lost-property/useLostPropertyLabels";
import { searchPeople, type KitHolder } from "./kit";

interface HolderOption extends SearchOption {
  holder: KitHolder;
}

/**
 * The value joins kind and id, so the same id under two kinds gives two different options. The
 * label may say more than the name, but `holder` keeps the bare name.
 */
const optionOf = (holder: KitHolder, label = holder.name): HolderOption => ({
  value: `${holder.kind}:${holder.id}`,
  label,
  holder,
});

/** Who takes the kit: somebody of the event, or a name of one's own. It is the form's `holder`. */
export function KitHolderPicker({ eventId }: { eventId: string }) {
  const { t } = useLostPropertyLabels();
  const [isTyped, setTyped] = useState(false);
  const field = useRef<HTMLDivElement>(null);
  // Whoever has scanned a tag goes on typing.
  useEffect(() => field.current?.querySelector("input")?.focus(), [isTyped]);
  const source: OptionSource<HolderOption> = {
    key: ["event", eventId, "kit", "people"],
    async search(text) {
      const people = await searchPeople(eventId, text);
      // Role and kind help to tell namesakes apart, as in "Kim · Driver · Crew". Empty parts are
      // filtered out, and a kind without a translation falls back to an empty text, so no stray
      // dot is left.
      const options = people.map(({ personKind: kind, personId, name, role }) =>
        optionOf(
          { kind, id: personId, name },
          [name, role, t(`desk.personKind.${kind}`, "")].filter(Boolean).join(" · "),
        ),
      );
      return { options, hasMore: false };
    },
  };

  // The key changes with the mode, so React mounts a new field for each instead of carrying over
  // the state of the other.
  return (
    <Field<KitHolder | null>
      key={String(isTyped)}
      name="holder"
      id={isTyped ? "kit-holder-name" : "kit-holder-search"}
      label={t(isTyped ? "desk.whoName" : "desk.who")}
      required={t("errors.codes.invalid_holder")}
    >
      {({ id, value, set, leave }) => (
        <div ref={field} className="tw:flex tw:flex-col tw:items-start tw:gap-2">
          {isTyped ? (
            <Input
              id={id}
              className="tw:w-full"
              placeholder={t("desk.whoNamePlaceholder")}
              value={value?.name ?? ""}
              onChange={({ target }) => set(target.value.trim() ? { kind: "person", name: target.value } : null)}
              onBlur={leave}
            />
          ) : (
            <SearchSelect<HolderOption>
              id={id}
              className="tw:w-full"
              isSearchable
              isClearable
              source={source}
              placeholder={t("desk.whoPlaceholder")}
              noOptionsMessage={t("desk.noPeople")}
              known={value ? [optionOf(value)] : []}
              value={value ? optionOf(value).value : ""}
              onChange={(_, option) => set(option?.holder ?? null)}
              onBlur={leave}
            />
          )}
          <Button
            size="xs"
            variant="tertiary"
            onClick={() => {
              // Clears the holder before the input changes. Otherwise a typed name, which has no
              // id, would reach the search as the option "person:undefined", and a person found by
              // search would stand in the text input.
              set(null);
              setTyped(!isTyped);
            }}
          >
            {t(isTyped ? "desk.backToSearch" : "desk.someoneElse")}
          </Button>
        </div>
      )}
    </Field>
  );
}
