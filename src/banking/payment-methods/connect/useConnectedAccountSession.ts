import { useEffect, useRef, useState } from "react";
import { useTranslation } from "react-i18next";
import { initializeConnect, loadConnectScript, toStripeLocale, type StripeConnectInstance } from "./stripe-connect";
import { StripeConnectService } from "./stripe-connect-service";

interface ConnectedAccountSession {
  connectInstance?: StripeConnectInstance;
  /** Also that of an account which was made for this session. */
  accountId?: string;
  error?: unknown;
}

/** What goes wrong in ending or translating the provider's components is nothing that the user could act on. */
const quietly = (work: () => unknown) =>
  void Promise.resolve()
    .then(work)
    .catch(() => {});

/** A session of Stripe's embedded components, for as long as the caller is drawn. */
export function useConnectedAccountSession(brandId: string, connectedAccountId: string): ConnectedAccountSession {
  const { i18n } = useTranslation();
  const locale = toStripeLocale(i18n.resolvedLanguage ?? i18n.language);
  const latestLocale = useRef(locale);
  const [state, setState] = useState<ConnectedAccountSession>({});

  useEffect(() => {
    let isEnded = false;
    let connectInstance: StripeConnectInstance | undefined;

    async function start() {
      const [first] = await Promise.all([
        StripeConnectService.createAccountSession({ brandId, connectedAccountId }),
        loadConnectScript(),
      ]);
      if (isEnded) return;
      const account = { brandId, connectedAccountId: first.connectedAccountId };
      const unused = [first];
      connectInstance = initializeConnect({
        publishableKey: first.publishableKey,
        locale: latestLocale.current,
        fetchClientSecret: async () =>
          (unused.pop() ?? (await StripeConnectService.createAccountSession(account))).clientSecret,
      });
      setState({ connectInstance, accountId: first.connectedAccountId });
    }

    start().catch((error: unknown) => isEnded || setState({ error }));
    return () => {
      isEnded = true;
      setState({});
      quietly(() => connectInstance?.logout());
    };
  }, [brandId, connectedAccountId]);

  useEffect(() => {
    if (latestLocale.current === locale) return;
    latestLocale.current = locale;
    quietly(() => state.connectInstance?.update({ locale }));
  }, [locale, state.connectInstance]);

  return state;
}
