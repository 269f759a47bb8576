import { useEffect } from "react";
import { list, parse, record, text } from "@/kernel/api/record";
import { refresh } from "@/kernel/cache/refresh";
import { reportApiError } from "@/kernel/store/notices";
import { browserStorage } from "@/kit/browser/stored";
import { BrandPaymentMethodService, paymentMethodsPath, type BrandPaymentMethod } from "./payment-method-service";

const Wish = record({ nickname: text, otherIds: list(text) });

function readWish(key: string) {
  try {
    return parse(Wish, JSON.parse(browserStorage.read(key) ?? "{}"));
  } catch {
    return undefined;
  }
}

/**
 * No provider takes a nickname with a new account, and some have the user leave the page first. So the name waits on
 * this device until a method turns up that isn't one of `others`.
 */
export function useNewMethodNickname(brandId: string, methods: BrandPaymentMethod[] | undefined) {
  const key = `new-payment-method:${brandId}`;
  useEffect(() => {
    const wish = readWish(key);
    const added = wish?.nickname && methods?.find(({ id }) => !wish.otherIds.includes(id));
    if (!added) return;
    browserStorage.remove(key);
    BrandPaymentMethodService.rename(brandId, added.id, wish.nickname)
      .then(() => refresh({ path: paymentMethodsPath(brandId) }))
      .catch(reportApiError);
  }, [brandId, key, methods]);

  return (nickname: string, others: BrandPaymentMethod[]) =>
    browserStorage.write(key, JSON.stringify({ nickname: nickname.trim(), otherIds: others.map(({ id }) => id) }));
}
