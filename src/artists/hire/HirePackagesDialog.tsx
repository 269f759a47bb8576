/*
 * Manages the packages of an event: lists them, applies one to chosen bookings, and adds, edits or
 * removes them. `HirePackagesDialog` keeps which package is being applied or edited and opens the
 * matching modal above its own. `PackageForm` serves new and existing packages alike and hands
 * back its values with a version. The dialog then splits off that version and picks the mutation
 * to call.
 */
import { useState } from "react";
import { parse } from "@/kernel/api/record";
import { FormDialog } from "@/kernel/form/FormDialog";
import { currentOf } from "@/kernel/lists/current-of";
import { RowMenu } from "@/kit/actions/Actions";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { NumberField, SelectField } from "@/kit/form/fields";
import { RowsField } from "@/kit/form/RowsField";
import { TextField } from "@/kit/form/TextField";
import { EmptyState } from "@/kit/status/EmptyState";
import { comma } from "@/kit/values/sentences";
import { useHireListsFormat } from "../useHireListsFormat";
import { ApplyHirePackageModal } from "./ApplyHirePackageModal";
import { HIRE_LISTS, HirePackage, type HireLine } from "./hire";
import type { HireActOption } from "./useHireActs";
import type { HireListsActions, HirePackageInput } from "./useHireListsActions";

interface HirePackagesDialogProps {
  packages: readonly HirePackage[];
  acts: readonly HireActOption[];
  /**
   * Only passed on to the modal that applies a package.
   */
  lines: readonly HireLine[];
  /** Where the items of a new package go unless chosen otherwise. */
  list: string;
  mutations: HireListsActions;
  onClose: () => void;
}

/** The sets of items that several acts need alike. */
export function HirePackagesDialog({ packages, acts, lines, list, mutations, onClose }: HirePackagesDialogProps) {
  const { t } = useHireListsFormat();
  // The package being applied. Its id is joined with the bookings chosen in the modal to make the
  // call.
  const [applied, setApplied] = useState<HirePackage>();
  // The package as it was when clicked, or "new". The form is filled through `currentOf` from the
  // present `packages`. On saving, `edited` supplies the package while the version in it is
  // replaced by the one from the form. For a new package the version is dropped, as there is
  // nothing yet to compare it with.
  const [edited, setEdited] = useState<HirePackage | "new">();
  return (
    <BaseModal
      isOpen
      title={t("packages.title")}
      onClose={onClose}
      actions={<Button onClick={() => setEdited("new")}>{t("packages.new")}</Button>}
    >
      {packages.length ? (
        <ul>
          {packages.map((pkg) => (
            <li
              key={pkg.id}
              className="tw:flex tw:items-center tw:gap-3 tw:border-t tw:border-line tw:py-2.5 tw:first:border-t-0"
            >
              <span className="tw:min-w-0 tw:grow tw:wrap-anywhere">
                <span className="tw:font-medium">{pkg.name}</span>
                <span className="tw:block tw:text-sm tw:text-ink-soft">
                  {pkg.items.map(({ quantity, name }) => `${quantity} × ${name}`).join(comma())}
                </span>
              </span>
              <Button
                size="sm"
                variant="tertiary"
                aria-label={t("packages.applyTitle", { name: pkg.name })}
                onClick={() => setApplied(pkg)}
              >
                {t("packages.apply")}
              </Button>
              <RowMenu
                name={pkg.name}
                actions={[
                  { label: t("need.edit"), onClick: () => setEdited(pkg) },
                  {
                    label: t("packages.remove"),
                    variant: "danger",
                    // Works with the `removePackage.dialog` rendered at the end of the modal,
                    // which must stay mounted here.
                    onClick: () => mutations.removePackage.start(pkg),
                  },
                ]}
              />
            </li>
          ))}
        </ul>
      ) : (
        <EmptyState iconName="orders" title={t("packages.none")} description={t("packages.noneHint")} />
      )}
      {applied && (
        <ApplyHirePackageModal
          pkg={applied}
          {...{ acts, lines }}
          onApply={(bookingIds) => mutations.applyPackage({ packageId: applied.id, bookingIds })}
          onClose={() => setApplied(undefined)}
        />
      )}
      {edited && (
        <PackageForm
          pkg={currentOf(packages, edited)}
          list={list}
          onSave={({ version, ...input }) =>
            edited === "new"
              ? mutations.addPackage(input)
              : mutations.updatePackage({ pkg: { ...edited, version }, input })
          }
          onClose={() => setEdited(undefined)}
        />
      )}
      {mutations.removePackage.dialog}
    </BaseModal>
  );
}

/**
 * The version travels among the form values so that it stays with the input it belongs to, but it
 * is no part of the input that is sent.
 */
type PackageValues = HirePackageInput & Pick<HirePackage, "version">;

interface PackageFormProps {
  /**
   * Left out for a new package, which then starts without a name, with one row and with version 0.
   */
  pkg?: HirePackage;
  /**
   * Only the starting value of a row; each item can be put on a different list, so one package may
   * fill several.
   */
  list: string;
  /**
   * Receives the version along with the input, and the caller has to separate the two.
   */
  onSave: (input: PackageValues) => unknown;
  onClose: () => void;
}

/**
 * Only an existing package has a `draftPlace`, made from its id. The initial values and the
 * `valuesOf` given to the dialog both go through the same local function, so they have the same
 * shape. A copy is parsed as a `HirePackage` first, because its shape is not known before that.
 */
function PackageForm({ pkg, list, onSave, onClose }: PackageFormProps) {
  const { t, listLabel } = useHireListsFormat();
  // Serves as the first row of a new package, which meets the minimum of one item from the start,
  // and as the template for each row added later. Its empty name still has to be filled in, as
  // that field is required.
  const newRow = { list, name: "", quantity: 1 };
  // Keeps just the fields the form works with, so the id and anything else on the package stay out
  // of the submitted values.
  const valuesOf = ({ name, items, version }: HirePackage): PackageValues => ({ name, items, version });
  return (
    <FormDialog<PackageValues>
      size="lg"
      title={pkg ? pkg.name : t("packages.new")}
      draftPlace={pkg && `package/${pkg.id}`}
      submitLabel={t("actions.save")}
      cancelLabel={t("actions.cancel")}
      initialValues={pkg ? valuesOf(pkg) : { name: "", items: [newRow], version: 0 }}
      valuesOf={(copy) => valuesOf(parse(HirePackage, copy))}
      onSubmit={onSave}
      onClose={onClose}
    >
      <TextField name="name" label={t("packages.name")} required isFirst />
      <RowsField
        name="items"
        min={1}
        newRow={newRow}
        addLabel={t("packages.addItem")}
        removeLabel={() => t("packages.removeItem")}
      >
        {(at) => (
          <>
            <TextField name={`${at}.name`} label={t("add.name")} required />
            <NumberField name={`${at}.quantity`} label={t("fields.quantity")} min={1} required />
            <SelectField
              name={`${at}.list`}
              label={t("fields.list")}
              options={HIRE_LISTS.map((value) => ({ value: value as string, label: listLabel(value) }))}
            />
          </>
        )}
      </RowsField>
    </FormDialog>
  );
}
