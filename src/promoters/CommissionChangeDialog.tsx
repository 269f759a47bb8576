/*
 * Gives one or several promoters of an event or a brand another commission in a single request.
 * The form's choice and the people go into the request body, and the answer's lists of changed and
 * skipped people become toasts. CommissionChangeDialog needs the people's current settings from
 * its caller, while PromoterChangeDialog reads one person's record and hands it on in the same
 * shape.
 */
import { useQuery } from "@tanstack/react-query";
import type { TFunction } from "i18next";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { readAnswer } from "@/kernel/api/record";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { useFormat } from "@/kernel/format/useFormat";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { showToast } from "@/kit/popups/toast";
import { LoadState } from "@/kit/status/LoadState";
import { camelCase } from "@/kit/values/camel-case";
import { sentences } from "@/kit/values/sentences";
import { buildCommissionChangeRequest, choiceOf, type ChangedPerson } from "./commission-choice";
import { commissionErrorText } from "./commission/commission-failures";
import { COMMISSION, commissionPath, type CommissionTenant } from "./commission-paths";
import { commissionDefaultQuery, promoterCommissionQuery } from "./commission/commission-queries";
import { CommissionChangeResult, type CommissionPromoter } from "./commission/commission-records";
import { StructureChoiceField } from "./CommissionChoiceField";
import { describeCommissionTerms } from "./commission/describe-commission";

/**
 * The reasons that have a text of their own: "not_on_team" becomes the key skipped.notOnTeam. Any
 * other reason gets skipped.unknown, so an entry added here needs its text as well.
 */
const SKIP_REASONS = ["already", "moved", "not_on_team", "collective_member"];

/**
 * The person's own setting is the one at the tenant's level. For an event, a brand setting other
 * than "default" is kept as inherited, since that is what the person returns to when the event's
 * setting is "default". An empty name gives way to the email.
 */
export const changedPersonOf = ({ scope }: CommissionTenant, { person, own }: CommissionPromoter): ChangedPerson => ({
  customerId: person.customerId,
  name: person.name || person.email,
  own: own[scope],
  inherited: scope === "event" && own.brand.mode !== "default" ? own.brand : undefined,
});

function describeCommissionChangeResult(
  t: TFunction,
  { changed, skipped }: CommissionChangeResult,
  people: ChangedPerson[],
) {
  // Somebody who isn't among the people is shown by id. The empty default serves the case where
  // nobody was changed, and the message built from it is then dropped.
  const nameOf = (id = "") => people.find(({ customerId }) => customerId === id)?.name ?? id;
  const count = changed.length;
  const done = t(count === 1 ? "change.doneOne" : "change.doneMany", { count, name: nameOf(changed[0]?.customerId) });
  // One toast for all changed people, then one for each skipped person. Three changed, one
  // "already" and one "moved" give three toasts: success, success, warning.
  return [
    ...(count ? [{ message: done, tone: "success" as const }] : []),
    ...skipped.map(({ customerId, reason }) => ({
      message: t(`skipped.${SKIP_REASONS.includes(reason) ? camelCase(reason) : "unknown"}`, {
        name: nameOf(customerId),
      }),
      tone: reason === "already" ? ("success" as const) : ("warning" as const),
    })),
  ];
}

interface CommonProps {
  tenant: CommissionTenant;
  source?: "team_page";
  onClose: () => void;
}

interface ChangeDialogProps extends CommonProps {
  people: ChangedPerson[];
  onSaved?: () => void;
}

export function CommissionChangeDialog(props: ChangeDialogProps) {
  const { tenant, people, source, onSaved, onClose } = props;
  const { t } = useTranslation("promoterCommission");
  const format = useFormat();
  // Undefined until the default has loaded, and the label then does without the terms.
  const usual = useQuery(commissionDefaultQuery(tenant)).data?.effective;
  const change = useWrite({
    async write({ choice }: { choice: string }, attempt) {
      const body = buildCommissionChangeRequest(people, choice, source);
      const answer = await apiClient.post(commissionPath(tenant, "promoters", "change"), body, attempt);
      return readAnswer(CommissionChangeResult, answer);
    },
    refreshes: { path: COMMISSION },
    failure: commissionErrorText,
    onSuccess(result) {
      for (const { message, tone } of describeCommissionChangeResult(t, result, people)) showToast(message, tone);
    },
  });

  const isOne = people.length === 1;
  // A choice shared by all is selected at the start. If one person has "default" and another a
  // structure, the set holds two values, the field starts empty and saving stays disabled until
  // something is chosen.
  const choices = new Set(people.map(({ own }) => choiceOf(own)));
  const inherited = isOne ? people[0]?.inherited : undefined;
  // With several people, "default" doesn't mean the same for everybody: those named here go back
  // to their own brand setting. For one person the option's label says so already.
  const backToOwn = isOne ? [] : people.filter((person) => person.inherited).map(({ name }) => name);
  const terms = describeCommissionTerms((inherited ?? usual)?.structure?.terms);
  // The inherited brand setting comes before the tenant's default, in the label as in the terms
  // above.
  const label = t(inherited ? "change.followOwnBrand" : usual ? "change.followDefaultWith" : "change.followDefault", {
    terms,
  });
  return (
    <FormDialog
      title={t(isOne ? "change.titleOne" : "change.titleMany", { ...people[0], count: people.length })}
      initialValues={{ choice: choices.size === 1 ? [...choices].join() : "" }}
      draftName={false}
      submitLabel={t("change.save")}
      isSubmitDisabled={({ choice }) => !choice}
      onSubmit={(values) => change(values).then(onSaved)}
      onClose={onClose}
    >
      {({ values }) => (
        <>
          <StructureChoiceField
            name="choice"
            tenant={tenant}
            texts="change"
            leading={[{ value: "default", label }]}
            known={people[0]?.own.structure}
          />
          <p className="tw:text-ink-soft">
            {sentences(
              values.choice === "default" &&
                backToOwn.length > 0 &&
                t("change.backToOwn", { count: backToOwn.length, names: format.and(backToOwn) }),
              t(tenant.scope === "event" ? "change.scopeEvent" : "change.scopeBrand"),
              t("change.fromNow"),
            )}
          </p>
        </>
      )}
    </FormDialog>
  );
}

/** The same for one person, whose current setting it reads first. */
export function PromoterChangeDialog({ customerId, ...props }: CommonProps & { customerId: string }) {
  const { t } = useTranslation("promoterCommission", { keyPrefix: "drawer" });
  const { tenant, onClose } = props;
  // A stale time of 0 makes a cached record count as stale, so opening the dialog asks the server
  // again.
  const promoter = useQuery({ ...promoterCommissionQuery(tenant, customerId), staleTime: 0 });
  // The form takes its initial choice from the person's setting, so it is mounted only once there
  // is a record. Until then this modal shows the loading or the failure and can be closed.
  if (!promoter.data)
    return (
      <BaseModal isOpen title={t("change")} onClose={onClose}>
        <LoadState of={promoter} failedTitle={t("loadFailed")}>
          {() => null}
        </LoadState>
      </BaseModal>
    );
  return <CommissionChangeDialog {...props} people={[changedPersonOf(tenant, promoter.data)]} />;
}
