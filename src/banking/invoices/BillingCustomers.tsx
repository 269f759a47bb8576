/*
 * Lists a brand's billing customers and holds the form that adds or edits one. Choosing a row
 * stores that customer in `edited`, which opens BillingCustomerModal; without a customer the same
 * modal creates one. An edit is merged with a fresh read of the customer before it is sent, and a
 * successful write refreshes the queries under billingCustomersRoot, which the refresh button uses
 * too. The row click and the row menu depend on the brand.moveMoney permission.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { layOver } from "@/kernel/form/form-values";
import { FormDialog } from "@/kernel/form/FormDialog";
import { KeptInMemory } from "@/kernel/form/KeptInMemory";
import { useFormat } from "@/kernel/format/useFormat";
import { usePagedList } from "@/kernel/lists/usePagedList";
import { useMay } from "@/kernel/roles/useMay";
import { FieldRow } from "@/kit/form/Field";
import { SelectField, TextAreaField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { validators } from "@/kit/form/validators";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { FilterBar } from "@/kit/table/FilterBar";
import { BankCountryField } from "../BankCountryField";
import { fetchForSave } from "../requests/banking-reads";
import { RefreshButton } from "../requests/RefreshButton";
import { billingCustomerQuery, billingCustomersQuery, billingKeys, billingPath, type BillingCustomer } from "./billing";
import { customerBodyOf, customerDraftOf, isPhoneNumber, type CustomerDraft } from "./invoice-rules";
import { useBrandWrite } from "../requests/useBrandWrite";

/**
 * A hook because the labels follow the current language. The form uses the list as its options and
 * the table uses it to label a customer's type, so both show the same words.
 */
function useCustomerTypes() {
  const { t } = useTranslation("banking", { keyPrefix: "billingCustomers.form" });
  return [
    { value: "INDIVIDUAL", label: t("optionIndividual") },
    { value: "BUSINESS", label: t("optionBusiness") },
  ];
}

/**
 * The dotted names place these values inside the draft's `address` object. The fields take no
 * values or handlers as props, so they have to be rendered inside a FormDialog.
 */
function AddressFields() {
  const { t } = useTranslation("banking", { keyPrefix: "billingCustomers.form" });
  return (
    <>
      <h3 className="tw:mt-2 tw:text-base tw:font-semibold">{t("sectionAddress")}</h3>
      <TextField
        name="address.address_line1"
        label={t("labelAddressLine1")}
        placeholder={t("placeholderAddressLine1")}
      />
      <FieldRow>
        <TextField name="address.suburb" label={t("labelCity")} placeholder={t("placeholderCity")} />
        <TextField name="address.state" label={t("labelStateProvince")} placeholder={t("placeholderState")} />
        <TextField name="address.postcode" label={t("labelPostalCode")} placeholder={t("placeholderPostalCode")} />
        <BankCountryField name="address.country_code" label={t("labelCountry")} placeholder={t("placeholderCountry")} />
      </FieldRow>
    </>
  );
}

interface ModalProps {
  brandId: string;
  /** The one that is edited. */
  customer?: BillingCustomer;
  onClose: () => void;
}

/**
 * Whether `customer` is given decides everything that differs between adding and editing: the
 * request, the texts, the place of the draft and the two extra fields.
 */
export function BillingCustomerModal({ brandId, customer, onClose }: ModalProps) {
  const { t } = useTranslation("banking", { keyPrefix: "billingCustomers" });
  const types = useCustomerTypes();
  const save = useBrandWrite({
    brandId,
    // `values` is what the form holds on submit, and `saved` is the state its edits are measured
    // against. Both are needed to tell a person's own edits from fields they left alone.
    async write({ values, saved }: Record<"values" | "saved", CustomerDraft>, attempt) {
      // A new customer has nothing to merge with, so the whole body is posted without a read
      // first.
      if (!customer) return apiClient.post(billingPath(brandId, "billing-customers"), customerBodyOf(values), attempt);
      // An address is sent whole, so the edits go onto what the bank has by now.
      const now = customerDraftOf(await fetchForSave(billingCustomerQuery(brandId, customer.id)));
      // Say the form opened with phone 1 and city A, the person typed phone 2, and the bank has
      // city B by now. The merge starts from the bank's state and takes over only the phone,
      // giving phone 2 and city B. Comparing that with `now` leaves the phone as the change, where
      // sending the form as it stands would put city A back.
      const changes = customerBodyOf(layOver(now, saved, values), now);
      // With nothing left to change the write ends without a request. This also covers an edit
      // that the bank already has by now.
      if (!Object.keys(changes).length) return undefined;
      return apiClient.put(billingPath(brandId, "billing-customers", customer.id), changes, attempt);
    },
    refreshes: { queryKey: billingKeys.billingCustomersRoot(brandId) },
    success: t(customer ? "toast.updateSuccess" : "toast.createSuccess"),
    failure: t(customer ? "toast.updateError" : "toast.createError"),
  });
  // An edit keeps its draft under the customer's id, so drafts of two customers do not mix; a new
  // customer passes no draftPlace. The content is a function of the current values, so choosing
  // BUSINESS swaps the label and placeholder of the name at once. A check gives the error text or
  // false, so a valid phone number yields false. Nickname and description appear only for an
  // existing customer.
  return (
    <FormDialog
      id={customer ? undefined : "create-billing-customer-form"}
      size="lg"
      title={t(customer ? "editModal.title" : "createModal.title")}
      submitLabel={t(customer ? "editModal.buttonUpdate" : "createModal.buttonCreate")}
      draftPlace={customer && `billing-customer/${customer.id}`}
      initialValues={customerDraftOf(customer)}
      onSubmit={(values, { saved }) => save({ values, saved })}
      onClose={onClose}
    >
      {({ values: { type } }) => (
        <>
          <KeptInMemory hasDraft name={`customer:${customer?.id}`} />
          <FieldRow>
            <SelectField
              name="type"
              label={t("form.labelCustomerType")}
              required={t("form.validation.typeRequired")}
              options={types}
            />
            <TextField
              name="name"
              label={t(type === "BUSINESS" ? "form.labelBusinessName" : "form.labelFullName")}
              placeholder={t(type === "BUSINESS" ? "form.placeholderBusinessName" : "form.placeholderIndividualName")}
              required={t("form.validation.nameRequired")}
              isFirst
            />
            <TextField
              name="email"
              type="email"
              label={t("form.labelEmail")}
              placeholder={t("form.placeholderEmail")}
              check={validators.email(t("form.validation.invalidEmail"))}
            />
            <TextField
              name="phone_number"
              type="tel"
              label={t("form.labelPhoneNumber")}
              placeholder={t("form.placeholderPhoneNumber")}
              check={(typed) => !isPhoneNumber(typed) && t("form.validation.invalidPhone")}
            />
          </FieldRow>
          {customer && (
            <>
              <TextField name="nickname" label={t("form.labelNickname")} placeholder={t("form.placeholderNickname")} />
              <TextAreaField
                name="description"
                label={t("form.labelDescription")}
                placeholder={t("form.placeholderDescription")}
              />
            </>
          )}
          <AddressFields />
        </>
      )}
    </FormDialog>
  );
}

export function BillingCustomers({ brandId }: { brandId: string }) {
  const { t } = useTranslation("banking", { keyPrefix: "billingCustomers" });
  const format = useFormat();
  const types = useCustomerTypes();
  // Without this permission the list can still be read, but the row click is undefined and the
  // menu entry is false, so no row leads to the form.
  const mayManage = useMay("brand.moveMoney");
  const customers = usePagedList(billingCustomersQuery(brandId), { prefix: "customers-" });
  // The customer whose form is open; undefined means closed. It is the row as it was when clicked
  // and does not follow later reads of the list, which is one more reason for the fresh read
  // before saving.
  const [edited, setEdited] = useState<BillingCustomer>();

  const columns: DataTableColumn<BillingCustomer>[] = [
    {
      key: "customer",
      title: t("column.customer"),
      width: "minmax(200px, 2fr)",
      // A customer without a name gets a fallback text, so the row still has something to
      // recognise and click.
      render: ({ name, email }) => (
        <div className="tw:min-w-0 tw:*:truncate">
          <div className="tw:font-medium">{name || t("fallbackName")}</div>
          <div className="tw:text-xs tw:text-ink-soft">{email}</div>
        </div>
      ),
    },
    { key: "phone", title: t("column.phone"), render: ({ phoneNumber }) => phoneNumber || "—" },
    {
      key: "type",
      title: t("column.type"),
      isMobileSummary: true,
      // A known type shows its label, a type without an option shows as the server wrote it, and
      // only an empty one gets the fallback. So "BUSINESS" becomes its translated label, while
      // "OTHER" would stay "OTHER".
      render: ({ type }) => types.find(({ value }) => value === type)?.label ?? (type || t("fallbackType")),
    },
    { key: "created", title: t("column.created"), render: ({ createdAt }) => format.day(createdAt) },
  ];

  // isEmpty hides the filter bar and brings up the empty state together, so a person with no
  // customers sees no search field. The table has an empty title of its own for when it is shown
  // without rows. The modal is mounted only while a customer is chosen, so closing it discards its
  // state and the next one starts from its own customer.
  return (
    <div className="tw:flex tw:flex-col tw:gap-4">
      {!customers.isEmpty && (
        <div className="tw:flex tw:gap-2 tw:*:first:grow">
          <FilterBar {...customers.filterBar} />
          <RefreshButton label={t("ariaRefresh")} queryKey={billingKeys.billingCustomersRoot(brandId)} />
        </div>
      )}
      <LoadState
        of={customers}
        isEmpty={() => customers.isEmpty}
        empty={<EmptyState iconName="users" title={t("emptyTitle")} description={t("emptyBody")} />}
      >
        {() => (
          <DataTable
            {...customers.table}
            aria-label={t("tableTitle")}
            columns={columns}
            emptyViewProps={{ emptyDataTitle: t("emptyTitle") }}
            onRowClick={mayManage ? setEdited : undefined}
            rowMenu={(customer) => [mayManage && { label: t("editModal.title"), onClick: () => setEdited(customer) }]}
          />
        )}
      </LoadState>
      {edited && <BillingCustomerModal brandId={brandId} customer={edited} onClose={() => setEdited(undefined)} />}
    </div>
  );
}
