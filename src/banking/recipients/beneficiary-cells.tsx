/*
 * Draws two pieces of a recipient's row: the name as a button beside an avatar, and a badge for
 * the state of trust. Both work from the whole recipient on each render and hold no state. The
 * name goes through the fallbacks of `beneficiaryDisplayName`, while the badge takes its look from
 * a table by state and its spin from `isTrustChanging`.
 */
import { useTranslation } from "react-i18next";
import { Badge, type BadgeProps } from "@/kit/badges/Badge";
import { InlineAvatar } from "@/kit/display/InlineAvatar";
import { beneficiaryDisplayName, type Beneficiary } from "./beneficiary";
import { isTrustChanging } from "./trust";

export function BeneficiaryNameCell({ recipient, onOpen }: { recipient: Beneficiary; onOpen: () => void }) {
  const { t } = useTranslation("banking", { keyPrefix: "beneficiaries" });
  const name = beneficiaryDisplayName(recipient);
  return (
    <div className="tw:flex tw:min-w-0 tw:items-center tw:gap-2.5">
      <InlineAvatar name={name} size={28} ariaHidden />
      <div className="tw:flex tw:min-w-0 tw:items-start tw:gap-x-2 tw:max-sm:flex-col tw:sm:items-center">
        <button
          type="button"
          className="tw:max-w-full tw:cursor-pointer tw:truncate tw:border-0 tw:bg-transparent tw:p-0 tw:text-left tw:font-medium tw:text-ink tw:hover:underline"
          onClick={(event) => {
            // Keeps the click from handlers on the elements around the button, which would
            // otherwise act on it too.
            event.stopPropagation();
            onOpen();
          }}
        >
          {name}
        </button>
        {recipient.promoterRecipient && <Badge text={t("promoterBadge")} size="small" variant="orin" />}
      </div>
    </div>
  );
}

/**
 * As a `Record` over the states, this stops compiling when a state is added without a look.
 */
const LOOKS: Record<Beneficiary["trust"]["state"], Pick<BadgeProps, "variant" | "iconName">> = {
  untrusted: { variant: "silver", iconName: "info" },
  requested: { variant: "pending", iconName: "clock-2" },
  approving: { variant: "pending", iconName: "spinner" },
  trusted: { variant: "success", iconName: "check" },
  revoking: { variant: "pending", iconName: "spinner" },
  review_required: { variant: "danger", iconName: "warning" },
};

export function BeneficiaryTrustBadge({ recipient }: { recipient: Beneficiary }) {
  const { t } = useTranslation("banking", { keyPrefix: "beneficiaryTrust.state" });
  const { state } = recipient.trust;
  // "requested" shares the pending variant but keeps a still clock.
  const spin = isTrustChanging(recipient) ? "tw:animate-spin" : undefined;
  return <Badge size="small" text={t(state)} {...LOOKS[state]} iconClassName={spin} />;
}
