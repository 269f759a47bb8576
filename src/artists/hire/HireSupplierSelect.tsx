/*
 * Turns picking and typing into one supplier choice: an id with its name, or a bare name with a
 * null id for a supplier still to be made. Such a name gets an extra option, so the select has
 * something to show.
 */
import { Select } from "@/kit/select/Select";
import { useHireListsFormat } from "../useHireListsFormat";
import type { SupplierChoice } from "./useHireListsActions";

interface HireSupplierSelectProps {
  id?: string;
  suppliers: readonly { id: string; name: string }[];
  value: SupplierChoice;
  onChange: (choice: SupplierChoice) => void;
}

/**
 * Stands where an id would in the options; it never goes out through onChange.
 */
const NEW = "new";

/** Chooses a supplier; a name that nobody has yet becomes a new one. */
export function HireSupplierSelect({ id, suppliers, value, onChange }: HireSupplierSelectProps) {
  const { t } = useHireListsFormat();
  const { supplierId, supplierName } = value;
  const options = [
    { value: "", label: t("fields.noSupplier") },
    ...suppliers.map((supplier) => ({ value: supplier.id, label: supplier.name })),
    ...(!supplierId && supplierName ? [{ value: NEW, label: t("fields.newSupplier", { name: supplierName }) }] : []),
  ];
  const chosen = supplierId ?? (supplierName ? NEW : "");
  function type(text: string) {
    const name = text.trim();
    const known = suppliers.find((supplier) => supplier.name.toLowerCase() === name.toLowerCase());
    // With "Tents" known, typing " tents " gives its id and "Tents"; "tent" gives a null id. Blank
    // text leaves the choice alone.
    if (name) onChange({ supplierId: known?.id ?? null, supplierName: known?.name ?? name });
  }
  return (
    <Select
      id={id}
      isSearchable
      keepsTyped
      // Whoever empties what they have typed wants no supplier of that name.
      isClearable={chosen !== ""}
      placeholder={t("fields.supplierPlaceholder")}
      options={options}
      value={options.find((option) => option.value === chosen) ?? null}
      onSearchChange={type}
      onChange={(option) => {
        // Its name is already in the value.
        if (option?.value === NEW) return;
        onChange({ supplierId: option?.value || null, supplierName: option?.value ? option.label : "" });
      }}
    />
  );
}
