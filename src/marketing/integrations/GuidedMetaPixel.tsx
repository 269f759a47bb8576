/*
 * Takes a brand through Meta's consent, the choice of an ad account and the turning on of a pixel.
 * The card has no step counter: the pixel status query decides what is shown, and the writes
 * refresh it so that the view moves on. Consent happens outside the app, and the parameters
 * brought back either raise a toast or open the account dialog. Local state covers only that
 * dialog and the wish to replace a pixel that is already on.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import type { Brand } from "@/kernel/brands/brand";
import { Form, SubmitButton } from "@/kernel/form/Form";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { useOutsideConsent } from "@/kernel/useOutsideConsent";
import { Button } from "@/kit/actions/Button";
import { RadioField } from "@/kit/form/fields";
import { Card } from "@/kit/layout/Card";
import { showToast } from "@/kit/popups/toast";
import { LoadState } from "@/kit/status/LoadState";
import { isConnected } from "./marketing-connections";
import {
  accountPixelsQuery,
  pendingAccountsQuery,
  pixelBase,
  pixelStatusQuery,
  PlatformPixelsApi,
} from "./platform-pixels";
import { ConnectionStatus } from "./ProviderCard";

const useTexts = () => useTranslation("marketingPlatform", { keyPrefix: "metaPixel" }).t;

/** Connect with Meta, choose the ad account, turn a pixel on. */
export function GuidedMetaPixel({ brand }: { brand: Brand }) {
  const t = useTexts();
  const status = useQuery(pixelStatusQuery(brand.id));
  // The token brought back from consent when an account must still be chosen. The dialog is open
  // for as long as this is set, and closing it drops the token.
  const [selection, setSelection] = useState<string>();
  // Matters only once a pixel exists, because without one the choice is shown anyway.
  const [isChanging, setChanging] = useState(false);
  const { leave, isLeaving } = useOutsideConsent({
    address: () => PlatformPixelsApi.startAuthorize(brand.id),
    failure: t("startFailed"),
    returns: ["meta", "meta_selection"],
    // "choose_account" counts only together with a token, since the dialog can't ask for the
    // accounts without it. If the token is missing, the chain runs on to the error toast, as it
    // does for an unknown result.
    onReturn({ meta, meta_selection: token }) {
      if (meta === "choose_account" && token) setSelection(token);
      else if (meta === "connected") showToast(t("oauthConnected"));
      else if (meta === "declined") showToast(t("oauthDeclined"), "info");
      else showToast(t("oauthError"), "error");
    },
  });
  // The first connection and "start over" share this button, so both go through the same consent
  // and the same busy state.
  const connect = (label: string) => (
    <Button variant="tertiary" fitContent isLoading={isLeaving} onClick={() => leave()}>
      {label}
    </Button>
  );

  // With a pixel on and isChanging false, the card shows the tracking line and the buttons but no
  // choice. Asking for a change adds the choice below while the present pixel stays named. The
  // account dialog sits outside LoadState, so it doesn't have to wait for the status query.
  return (
    <Card
      title={t("title")}
      subtitle={status.data?.accountName}
      rightAction={status.data && <ConnectionStatus status={isConnected(status.data) ? "connected" : undefined} />}
      contentClassName="tw:flex tw:flex-col tw:gap-3"
    >
      <LoadState of={status}>
        {({ pixelId, ...connection }) =>
          isConnected(connection) ? (
            <>
              {pixelId && <p>{t("tracking", { pixelId })}</p>}
              {isChanging && <p className="tw:text-sm tw:text-ink-soft">{t("changeHint")}</p>}
              {(!pixelId || isChanging) && <PixelChoice brand={brand} onDone={() => setChanging(false)} />}
              <div className="tw:flex tw:flex-wrap tw:gap-2">
                {pixelId && (
                  <Button variant="tertiary" fitContent onClick={() => setChanging(!isChanging)}>
                    {t(isChanging ? "keepPixel" : "changePixel")}
                  </Button>
                )}
                {connect(t("startOver"))}
              </div>
            </>
          ) : (
            <>
              <p className="tw:text-ink-soft">{t("intro")}</p>
              {connect(t("connect"))}
            </>
          )
        }
      </LoadState>
      {selection && <AccountChoice brandId={brand.id} selection={selection} onClose={() => setSelection(undefined)} />}
    </Card>
  );
}

/**
 * The token does double duty: it reads the accounts on offer and goes back with the chosen one, so
 * both calls concern the same consent.
 */
function AccountChoice({ brandId, selection, onClose }: { brandId: string; selection: string; onClose: () => void }) {
  const t = useTexts();
  const pending = useQuery(pendingAccountsQuery(brandId, selection));
  // Refreshes two paths below the pixel base: the status, which moves the card on to its connected
  // view, and the pixels, which are offered per account.
  const select = useWrite({
    write: ({ accountId }: { accountId: string }, attempt) =>
      PlatformPixelsApi.selectAccount(brandId, selection, accountId, attempt),
    refreshes: { path: ["status", "pixels"].map((name) => `${pixelBase(brandId)}/${name}`) },
    success: t("oauthConnected"),
  });
  // Submitting is blocked while the accounts load, after a failed load and when the list is empty,
  // as there is nothing to choose in these cases. An account without a name is listed by its id.
  return (
    <FormDialog
      title={t("chooseAccount")}
      initialValues={{ accountId: "" }}
      draftName={false}
      submitLabel={t("useAccount")}
      isSubmitDisabled={!pending.data?.accounts.length}
      onSubmit={select}
      onClose={onClose}
    >
      <LoadState of={pending} isEmpty={({ accounts }) => !accounts.length} empty={<p>{t("noAccounts")}</p>}>
        {({ accounts }) => (
          <RadioField
            name="accountId"
            label={t("account")}
            options={accounts.map(({ externalAccountId: id, accountName }) => ({
              value: id,
              label: accountName || id,
            }))}
            required
          />
        )}
      </LoadState>
    </FormDialog>
  );
}

/**
 * Shares the radio values with real pixel ids, so it must never equal one.
 */
const NEW_PIXEL = "new";

function PixelChoice({ brand, onDone }: { brand: Brand; onDone: () => void }) {
  const t = useTexts();
  const offered = useQuery(accountPixelsQuery(brand.id));
  // No success text here, because creating is only half the job and the toast belongs to the
  // provisioning that follows. The refresh brings the new pixel into the offered list, where the
  // form's value can then match it.
  const create = useWrite({
    write: (name: string, attempt) => PlatformPixelsApi.createPixel(brand.id, name, attempt),
    refreshes: { path: pixelBase(brand.id) },
  });
  // Refreshes by brand and not by pixel path, so it reaches beyond the pixel queries.
  const provision = useWrite({
    write: (pixelId: string, attempt) => PlatformPixelsApi.provisionPixel(brand.id, pixelId, attempt),
    refreshes: { brandId: brand.id },
    success: t("turnedOn"),
  });
  return (
    <LoadState of={offered}>
      {({ pixels }) => (
        <Form
          initialValues={{ pixelId: "" }}
          draftName={false}
          onSubmit={async ({ pixelId }, { form }) => {
            // Picking "new" creates a pixel named after the brand and goes on with the returned
            // id: "new" might become "42", while an existing "17" stays "17".
            const chosen = pixelId === NEW_PIXEL ? (await create(brand.displayName)).id : pixelId;
            // Should the next step fail, trying again makes no second pixel.
            form.set("pixelId", chosen);
            // Awaited before onDone, so if provisioning rejects, the choice stays open with the
            // pixel still selected.
            await provision(chosen);
            onDone();
          }}
        >
          <RadioField
            name="pixelId"
            label={t("pixel")}
            options={[
              ...pixels.map(({ id, name }) => ({ value: id, label: `${name} (${id})` })),
              { value: NEW_PIXEL, label: t("newPixel", { name: brand.displayName }) },
            ]}
            required
          />
          <SubmitButton>{t("turnOn")}</SubmitButton>
        </Form>
      )}
    </LoadState>
  );
}
