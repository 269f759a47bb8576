import { useState } from "react";
import { useTranslation } from "react-i18next";
import { FormDialog } from "@/kernel/form/FormDialog";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { Field } from "@/kit/form/Field";
import { SelectableTile } from "@/kit/inputs/SelectableTile";
import type { SocialAccount } from "../social-accounts";
import type { AccountUpdate } from "./account-service";
import { RepresentsField, toScope, type Represented } from "./RepresentsField";

const MODES = ["instagram_direct", "facebook_linked", "facebook_page", "tiktok_business"] as const;
type ConnectionMode = SocialAccount["connectionMode"];

interface ConnectOptionCardProps {
  title: string;
  description: string;
  badge?: string;
  selected: boolean;
  onSelect: () => void;
}

function ConnectOptionCard({ title, description, badge, selected, onSelect }: ConnectOptionCardProps) {
  return (
    <SelectableTile selected={selected} onClick={onSelect}>
      <span className="tw:flex tw:min-w-0 tw:flex-col tw:gap-1">
        <span className="tw:flex tw:flex-wrap tw:items-center tw:gap-2 tw:font-medium">
          {title}
          {badge && <Badge size="small" variant="success" text={badge} />}
        </span>
        <span className="tw:text-sm tw:text-ink-soft">{description}</span>
      </span>
    </SelectableTile>
  );
}

interface ConnectAccountModalProps {
  brandId: string;
  onConnect: (request: { mode: string; scope: AccountUpdate }) => void;
  onClose: () => void;
}

/** Asks which network and what the account will stand for; the network then asks for its own consent. */
export function ConnectAccountModal({ brandId, onConnect, onClose }: ConnectAccountModalProps) {
  const { t } = useTranslation("socialAccounts", { keyPrefix: "connect" });
  const [isSecondStep, setSecondStep] = useState(false);
  const initialValues: Represented & { mode: ConnectionMode } = {
    mode: "facebook_linked",
    scopeType: "brand",
    eventId: "",
    venueId: "",
    seriesId: "",
  };
  return (
    <FormDialog
      title={t("title")}
      initialValues={initialValues}
      draftName={false}
      submitLabel={({ mode }) => (isSecondStep ? t("continue", { network: t(`modes.${mode}.title`) }) : t("next"))}
      actions={
        isSecondStep && (
          <Button variant="tertiary" onClick={() => setSecondStep(false)}>
            {t("back")}
          </Button>
        )
      }
      onSubmit={({ mode, ...represented }, { keepEditing }) => {
        if (isSecondStep) return onConnect({ mode, scope: toScope(represented) });
        setSecondStep(true);
        return keepEditing();
      }}
      onClose={onClose}
    >
      <p className="tw:font-medium">{t(isSecondStep ? "scopeStep" : "networkStep")}</p>
      {isSecondStep ? (
        <RepresentsField brandId={brandId} />
      ) : (
        <Field<ConnectionMode> name="mode">
          {({ value, set }) => (
            <div className="tw:flex tw:flex-col tw:gap-2">
              {MODES.map((mode) => (
                <ConnectOptionCard
                  key={mode}
                  title={t(`modes.${mode}.title`)}
                  description={t(`modes.${mode}.description`)}
                  badge={mode === "facebook_linked" ? t("recommended") : undefined}
                  selected={value === mode}
                  onSelect={() => set(mode)}
                />
              ))}
            </div>
          )}
        </Field>
      )}
    </FormDialog>
  );
}
