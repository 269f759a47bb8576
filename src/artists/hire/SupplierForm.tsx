/*
 * Two dialogs edit one hire supplier: one holds the name, address and times, the other the link to
 * an organisation. FormDialog keeps the values while they are typed and hands them to onSubmit,
 * which passes them to a mutation from the props. Neither dialog writes anything itself, so the
 * caller decides how a save is carried out.
 */
import { parse } from "@/kernel/api/record";
import { leavingTime } from "@/kernel/events/leaving-time";
import { usePlannedEvent } from "@/kernel/events/useOpenEvent";
import { FormDialog } from "@/kernel/form/FormDialog";
import { FieldRow } from "@/kit/form/Field";
import { DateField, SelectField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { isValidEmail } from "@/kit/values/email-address";
import { organisations } from "@/people/organisations";
import { useCollection } from "@/workspace/useCollection";
import { useHireListsFormat } from "../useHireListsFormat";
import { HireSupplier } from "./hire";
import type { useHireGoodsActions } from "./useHireGoodsActions";
import type { HireListsActions } from "./useHireListsActions";

interface SupplierFormProps {
  /** None to add one. */
  supplier?: HireSupplier;
  mutations: Pick<HireListsActions, "addSupplier" | "updateSupplier">;
  onClose: () => void;
}

/**
 * Gives a saved supplier, a missing one and a copy parsed by the form the same shape, so that
 * their values can be compared field by field. Texts fall back to "" and the version to 0.
 */
const valuesOf = (supplier?: HireSupplier) => ({
  name: supplier?.name ?? "",
  email: supplier?.email ?? "",
  deliveryAt: supplier?.deliveryAt ?? "",
  collectionAt: supplier?.collectionAt ?? "",
  version: supplier?.version ?? 0,
});

/**
 * A new supplier is sent with all its values but the version. For an existing one only the changed
 * fields go out, with the version from the form's values in place of the one in the prop, so the
 * update names the version that those values belong to.
 */
export function SupplierForm({ supplier, mutations, onClose }: SupplierFormProps) {
  const { t } = useHireListsFormat();
  // The start is the usual day for a delivery. A collection takes its day from leavingTime, so for
  // a show that ends on 8 January at 23:00, typing 9:00 means 9 January.
  const { startDate, endDate } = usePlannedEvent();
  return (
    <FormDialog
      title={supplier?.name ?? t("suppliers.new")}
      draftPlace={supplier && `supplier/${supplier.id}`}
      submitLabel={t("actions.save")}
      cancelLabel={t("actions.cancel")}
      initialValues={valuesOf(supplier)}
      valuesOf={(copy) => valuesOf(parse(HireSupplier, copy))}
      onSubmit={({ version, ...input }, { changes }) =>
        supplier
          ? mutations.updateSupplier({ supplier: { ...supplier, version }, input: changes })
          : mutations.addSupplier(input)
      }
      onClose={onClose}
    >
      <TextField name="name" label={t("suppliers.name")} required isFirst={!supplier} />
      <TextField
        name="email"
        type="email"
        label={t("suppliers.email")}
        check={(email) => !isValidEmail(email.trim()) && t("send.badAddress", { address: email.trim() })}
      />
      <FieldRow>
        <DateField withTime usualDay={startDate} name="deliveryAt" label={t("suppliers.delivery")} />
        <DateField withTime usualDay={leavingTime(endDate)} name="collectionAt" label={t("suppliers.collection")} />
      </FieldRow>
    </FormDialog>
  );
}

interface SupplierTeamDialogProps {
  supplier: HireSupplier;
  goods: Pick<ReturnType<typeof useHireGoodsActions>, "linkTeam">;
  onClose: () => void;
}

/** Says which outside team a supplier is, so that their people and papers are known as its own. */
export function SupplierTeamDialog({ supplier, goods, onClose }: SupplierTeamDialogProps) {
  const { t } = useHireListsFormat();
  const teams = useCollection(organisations);
  // The select uses "" for no team, and onSubmit turns that into null, which is how a link is
  // taken away again. Archived organisations aren't offered.
  return (
    <FormDialog
      size="sm"
      title={t("suppliers.team")}
      submitLabel={t("actions.save")}
      cancelLabel={t("actions.cancel")}
      draftName={false}
      initialValues={{ team: supplier.organisationId ?? "" }}
      onSubmit={({ team }) => goods.linkTeam({ supplier, link: team || null })}
      onClose={onClose}
    >
      <p>{t("suppliers.teamBody", { name: supplier.name })}</p>
      <SelectField
        name="team"
        label={t("suppliers.team")}
        isSearchable
        isLoading={teams.isPending}
        options={[
          { value: "", label: t("suppliers.noTeam") },
          ...teams.rows.filter(({ archived }) => !archived).map(({ id, name }) => ({ value: id, label: name })),
        ]}
      />
    </FormDialog>
  );
}
