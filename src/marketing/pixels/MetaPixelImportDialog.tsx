/*
 * Lets a Meta user tick pixels across their ad accounts and hands the result to the caller's
 * `onSave`. Until the sign-in has yielded a token, a notice takes the place of the list. After
 * that the accounts are fetched, and each one fetches its own pixels. All the ticks and tokens
 * live in the one form of the dialog, under `keyOf` the pixel's id, and `importedPixels` turns
 * them into what is sent.
 */
import { useMutation } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { id, record, text, type Infer } from "@/kernel/api/record";
import type { MetaPixel } from "@/kernel/brands/brand";
import { FormDialog } from "@/kernel/form/FormDialog";
import { Button } from "@/kit/actions/Button";
import { CheckboxField } from "@/kit/form/fields";
import { useForm } from "@/kit/form/useForm";
import { Callout } from "@/kit/status/Callout";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { AccessTokenField } from "./AccessTokenField";
import {
  AD_ACCOUNTS,
  askMeta,
  MetaAdAccount,
  signInToMeta,
  useMetaList,
  useOwnerName,
  type useMetaSignIn,
} from "./meta-graph";
import { choicesOf, importedPixels, keyOf, type PixelChoices, type SentMetaPixel } from "./meta-pixels";
import { MetaSignInNotice } from "./MetaSignInNotice";

/**
 * `code` is asked for so that `onCopyCode` can pass it on without another request.
 */
const AccountPixel = record({ id, name: text, code: text });

/**
 * Handed down unchanged from the dialog to each pixel. `pixels` are those being edited,
 * `brandPixels` those that the brand has already. Without `onCopyCode` there is no button for the
 * code.
 */
interface Holdings {
  pixels: MetaPixel[];
  brandPixels: MetaPixel[];
  onCopyCode?: (code: string) => void;
}

/**
 * The caller owns the sign-in. Its `data` is undefined before an answer and null when the user
 * declines; both keep the notice up and the import disabled.
 */
interface Props extends Holdings {
  signIn: ReturnType<typeof useMetaSignIn>;
  onSave: (pixels: SentMetaPixel[]) => Promise<unknown>;
  onClose: () => void;
}

const useTexts = () => useTranslation("events", { keyPrefix: "ticketAdvancedOptions" }).t;

/** Chooses among the pixels of every ad account that the Meta user can reach. */
export function MetaPixelImportDialog({ signIn, onSave, onClose, ...holdings }: Props) {
  const t = useTexts();
  return (
    <FormDialog
      title={t("modalMetaPixelsTitle")}
      size="lg"
      initialValues={choicesOf(holdings.pixels)}
      draftName={false}
      submitLabel={t("import")}
      isSubmitDisabled={!signIn.data}
      onSubmit={(choices) => onSave(importedPixels(holdings.pixels, choices))}
      onClose={onClose}
    >
      {signIn.data ? <Accounts {...holdings} /> : <MetaSignInNotice signIn={signIn} />}
    </FormDialog>
  );
}

const Failure = ({ children }: { children: string }) => (
  <Callout role="alert" iconName="error-circle">
    {children}
  </Callout>
);

/**
 * Accounts are drawn as their pages arrive, with the loading panel below them, and they stay
 * beside the message when a later page fails. If the first page fails, `data` is undefined rather
 * than empty, so "no accounts" isn't claimed.
 */
function Accounts(holdings: Holdings) {
  const t = useTexts();
  const accounts = useMetaList(AD_ACCOUNTS, MetaAdAccount);
  return (
    <>
      {accounts.data?.map((account) => (
        <Account key={account.id} account={account} {...holdings} />
      ))}
      {accounts.isFetching && <LoadingPanel rows={3} title={t("loadingMetaAdAccounts")} />}
      {accounts.error && <Failure>{t("loadingAdAccountsFailed", { error: accounts.error.message })}</Failure>}
      {accounts.data?.length === 0 && <p className="tw:text-ink-soft">{t("noAdAccounts")}</p>}
    </>
  );
}

/**
 * Each account has its own queries, so a failure shows in its section and leaves the others
 * usable.
 */
function Account({ account, ...holdings }: Holdings & { account: MetaAdAccount }) {
  const t = useTexts();
  const owner = useOwnerName(account);
  // Used bare to create a pixel, and with the `fields` query to read them.
  const path = `/${account.id}/adspixels`;
  const found = useMetaList(`${path}?fields=id,name,code`, AccountPixel);
  // Creating asks for the "ads_management" permission only when the button is pressed. If the user
  // declines, the mutation ends without an error and nothing is written. Otherwise the refetch
  // brings in the new pixel, unticked, and being awaited it keeps the button loading until then.
  // The button goes once the list has a row.
  const creating = useMutation({
    async mutationFn() {
      if (!(await signInToMeta("ads_management"))) return;
      await askMeta(path, { name: "The Kestrune" });
      await found.refetch();
    },
  });
  return (
    <section
      aria-label={account.name}
      className="tw:flex tw:flex-col tw:gap-3 tw:rounded-control tw:border tw:border-line tw:p-3"
    >
      <h3 className="tw:font-semibold">
        {account.name}{" "}
        {owner && <span className="tw:font-normal tw:text-ink-soft">{t("ownedBy", { name: owner })}</span>}
      </h3>
      {found.data?.map((pixel) => (
        <PixelChoice key={pixel.id} pixel={pixel} {...holdings} />
      ))}
      {found.isPending && <LoadingPanel rows={1} />}
      {found.error && <Failure>{t("loadingPixelsFailed", { error: found.error.message })}</Failure>}
      {creating.error && <Failure>{t("creatingPixelFailed", { error: creating.error.message })}</Failure>}
      {found.data?.length === 0 && (
        <Button
          variant="tertiary"
          size="xs"
          fitContent
          data-confirms
          isLoading={creating.isPending}
          onClick={() => creating.mutate()}
        >
          {t("createNewPixel")}
        </Button>
      )}
    </section>
  );
}

function PixelChoice({ pixel, pixels, brandPixels, onCopyCode }: Holdings & { pixel: Infer<typeof AccountPixel> }) {
  const t = useTexts();
  const key = keyOf(pixel.id);
  // A pixel that is neither held nor touched has no entry in the form, which counts as unticked.
  const isChecked = !!useForm<PixelChoices>().values[key]?.checked;
  const held = pixels.find(({ pixelId }) => pixelId === pixel.id);
  // Being held here comes first: a pixel in both lists keeps a working checkbox, so it can still
  // be removed. One that only the brand has is disabled.
  const isTheBrands = !held && brandPixels.some(({ pixelId }) => pixelId === pixel.id);
  return (
    <div className="tw:flex tw:flex-col tw:gap-2">
      <div className="tw:flex tw:flex-wrap tw:items-start tw:justify-between tw:gap-2">
        <CheckboxField
          name={`${key}.checked`}
          label={`${pixel.name} (${pixel.id})`}
          hint={isTheBrands && t("conversionTrackingImportedAtBrandLevel")}
          disabled={isTheBrands}
        />
        {onCopyCode && pixel.code && (
          <Button variant="tertiary" size="xs" fitContent onClick={() => onCopyCode(pixel.code)}>
            {t("useAsCode")}
          </Button>
        )}
      </div>
      {isChecked && <AccessTokenField name={`${key}.accessToken`} isSaved={held?.hasAccessToken} className="tw:pl-6" />}
    </div>
  );
}
