// The event's checkout agreement, as a buyer meets it.
import { html } from "hono/html";
import type { Agreement } from "../../../src/events/settings/agreement/agreement.ts";
import { Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { joinCheckout, type Shopping } from "../../outside/checkout.ts";

const agreementOf = ({ event }: Shopping) => event.customEventTermsHtml as Agreement | null | undefined;

export function addAgreementStep({ world }: Api): void {
  joinCheckout(world, {
    show(shopping) {
      const agreement = agreementOf(shopping);
      // prepare makes the same test, so nobody is refused for a box that was not shown.
      if (!agreement?.htmlArray) return undefined;
      return html`${agreement.htmlArray.map(
          ({ label, html: text }) =>
            html`<details>
              <summary>${label}</summary>
              <iframe sandbox title="${label}" srcdoc="${text}"></iframe>
            </details>`,
        )}
        <label>
          <input type="checkbox" name="agrees" ${shopping.params.agrees && "checked"} />
          ${agreement.mainLabel.replaceAll(/\{SECTION:\s*([^}]+)\}/gi, "$1")}
        </label>`;
    },
    // Browsers send nothing for an unticked box, so a missing parameter means that the buyer has
    // not agreed.
    prepare(_, shopping) {
      if (agreementOf(shopping)?.htmlArray && !shopping.params.agrees)
        throw new Refusal(422, "Accept the organiser's terms");
    },
  });
}
