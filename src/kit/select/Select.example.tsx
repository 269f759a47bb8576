/*
 * Shows the select in its main variants: single and multiple, searched in the field or in the
 * menu, loading, wrong, disabled and bare. The variants share two states, so a choice made in one
 * single select shows in the others that use the same state.
 */
import { MapPin } from "lucide-react";
import { useState } from "react";
import { Select, type SelectOption } from "./Select";

/**
 * Covers the special cases: two group headers, a disabled option and a label too long for the
 * field.
 */
const genres: SelectOption[] = [
  { value: "loud", label: "Loud", isGroupHeader: true },
  { value: "rock", label: "Rock" },
  { value: "pop", label: "Pop" },
  { value: "quiet", label: "Quiet", isGroupHeader: true },
  { value: "jazz", label: "Jazz" },
  { value: "folk", label: "Folk", disabled: true },
  { value: "chamber", label: "Chamber music for strings, winds and a very patient audience" },
];

export default function SelectExample() {
  // Index 1 is Rock and 4 is Jazz; 0 and 3 are headers and can't stand for a choice. Null has to
  // be allowed because the clearable select reports it.
  const [one, setOne] = useState<SelectOption | null>(genres[1]!);
  const [many, setMany] = useState<SelectOption[]>([genres[1]!, genres[4]!]);
  return (
    <div className="tw:grid tw:gap-5 tw:md:grid-cols-3">
      <Select label="Genre" options={genres} value={one} onChange={setOne} />
      <Select label="Search in the field" options={genres} value={one} onChange={setOne} isSearchable isClearable />
      <Select
        label="Search in the menu"
        options={genres}
        value={one}
        onChange={setOne}
        isDropdownSearchable
        icon={<MapPin size={16} />}
      />
      <Select label="Several" options={genres} value={many} onChange={setMany} isMulti isClearable />
      <Select label="Several, searched" options={genres} value={many} onChange={setMany} isMulti isSearchable />
      <Select label="Nothing yet" options={[]} isLoading />
      <Select label="Wrong" options={genres} error size="sm" />
      <Select label="Closed" options={genres} value={one} disabled size="xs" />
      <Select label="Bare" options={genres} value={one} onChange={setOne} variant="ghost" wrapLabels />
    </div>
  );
}
