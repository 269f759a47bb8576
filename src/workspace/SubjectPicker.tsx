/*
 * A searchable select for a `Subject`. The select deals in strings, so each subject is turned into
 * a key for its option and back into a subject for `onChange`. One list of options serves both the
 * menu and the search for the current value, so a value that isn't among them shows as nothing
 * chosen.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Select } from "@/kit/select/Select";
import { isSameSubject, subjectFromKey, subjectToKey, type Subject, type SubjectType } from "./subject";
import { useSubjectNames } from "./useSubjectNames";
import { useWorkspace } from "./useWorkspace";

/** What can be chosen, in this order. */
const OFFERED: SubjectType[] = [
  "event",
  "production",
  "artist",
  "crew",
  "stage",
  "filmmaker",
  "speaker",
  "special_guest",
  "film",
  "jury_member",
  "photo_op",
  "autograph_session",
  "sales_vendor",
  "tasting_flight",
  "exhibitor",
  "sponsor",
  "volunteer",
  "press_member",
];

interface SubjectPickerProps {
  value: Subject;
  onChange: (subject: Subject) => void;
  onBlur?: () => void;
  /** All kinds, unless given. */
  allowed?: readonly SubjectType[];
  id?: string;
  ariaLabel?: string;
  size?: "sm" | "default";
  disabled?: boolean;
}

/** Chooses what a task, a note or a document is about. The event's records are read once its menu opens. */
export function SubjectPicker({ value, onChange, allowed = OFFERED, ...rest }: SubjectPickerProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "subjects" });
  const { participant } = useWorkspace();
  const [wasOpened, setOpened] = useState(false);
  // Filtering `OFFERED` instead of using `allowed` directly keeps the fixed order: with `["crew",
  // "event"]` allowed, the event still comes first.
  const kinds = OFFERED.filter((type) => allowed.includes(type));
  // Until the menu is opened, only the type of the current value is asked for, which is enough to
  // show its name. `wasOpened` is never set back, so closing the menu doesn't drop the other
  // names.
  const { subjectsOf } = useSubjectNames(wasOpened ? kinds : [value.type]);
  // The event and the production are one option each, with the bare type as value. Any other type
  // gives one option for each of its records, so a type without records adds nothing.
  const options = kinds.flatMap((type) =>
    type === "event" || type === "production"
      ? { value: type as string, label: t(type) }
      : subjectsOf(type).map(({ subject, name }) => ({
          value: subjectToKey(subject),
          label: t(type, { name, participant: participant.singular }),
        })),
  );
  return (
    <Select
      {...rest}
      isSearchable
      isClearable={value.type !== "event"}
      placeholder={t("choose")}
      options={options}
      value={options.find((option) => isSameSubject(subjectFromKey(option.value), value)) ?? null}
      onOpenChange={(isOpen) => isOpen && setOpened(true)}
      onChange={(option) => onChange(subjectFromKey(option?.value ?? ""))}
    />
  );
}
