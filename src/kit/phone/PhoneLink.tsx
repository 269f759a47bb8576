import { Suspense } from "react";
import { lazyPart } from "../lazy-part";
import { callTo } from "./call-to";

/** What knows how numbers are written is large, and comes after the page. */
const Formatted = lazyPart(async () => {
  const { formatPhoneDisplay } = await import("./phone-numbers");
  return ({ phone }: { phone: string }) => formatPhoneDisplay(phone);
});

/** A stored number as it is written everywhere: "+44 7700 900123". */
export const PhoneText = ({ phone }: { phone: string }) => (
  <Suspense fallback={phone}>
    <Formatted phone={phone} />
  </Suspense>
);

/** A number to call. */
export const PhoneLink = ({ phone }: { phone: string }) => (
  <a href={callTo(phone)}>
    <PhoneText phone={phone} />
  </a>
);
