/** What runs on published pages: countdowns, the question about cookies, and the concierge's button. */
export const SITE_SCRIPT = `
for (const clock of document.querySelectorAll("[data-until]")) {
  const until = Date.parse(clock.dataset.until);
  const shown = [...clock.querySelectorAll("dd")];
  const tick = () => {
    const left = Math.max(0, Math.floor((until - Date.now()) / 1000));
    [86400, 3600, 60, 1].forEach((unit, at, units) => {
      shown[at].textContent = Math.floor((at ? left % units[at - 1] : left) / unit);
    });
  };
  tick();
  setInterval(tick, 1000);
}

for (const button of document.querySelectorAll("[data-concierge]"))
  button.addEventListener("click", () => {
    for (const { shadowRoot } of document.body.children) shadowRoot?.querySelector(".bubble")?.click();
  });

const banner = document.getElementById("cookies");
const measure = () => {
  window.dataLayer = [{ "gtm.start": Date.now(), event: "gtm.js" }];
  const script = document.createElement("script");
  script.src = "https://www.googletagmanager.com/gtm.js?id=" + banner.dataset.tags;
  document.head.append(script);
};
if (banner) {
  const answer = localStorage.getItem("cookies");
  banner.hidden = !!answer;
  if (answer === "yes") measure();
  banner.addEventListener("click", ({ target }) => {
    if (!target.value) return;
    localStorage.setItem("cookies", target.value);
    banner.hidden = true;
    if (target.value === "yes") measure();
  });
}
`;
