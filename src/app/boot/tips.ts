/** What the boot loader tells while the dashboard arrives, by language and tip. */
export const bootTips: Record<string, Record<string, string>> = {
  "en-GB": {
    pins: "Pin the events you work on most. They stay at the top of your home.",
    describe: "Describe your event in a sentence and the wizard sets up its tickets.",
    preview: "Share an unpublished event with its preview link before tickets go on sale.",
    schedule: "Schedule an event to publish itself, so the on-sale never depends on your alarm clock.",
    team: "Give door staff their own role: they see check-in and nothing else.",
  },
  "en-US": {
    pins: "Pin the events you work on most. They stay at the top of your home.",
    describe: "Describe your event in a sentence and the wizard sets up its tickets.",
    preview: "Share an unpublished event with its preview link before tickets go on sale.",
    schedule: "Schedule an event to publish itself, so the on-sale never depends on your alarm clock.",
    team: "Give door staff their own role: they see check-in and nothing else.",
  },
  "es-MX": {
    pins: "Fija los eventos en los que más trabajas. Se quedan arriba en tu inicio.",
    describe: "Describe tu evento en una frase y el asistente prepara los boletos.",
    preview: "Comparte un evento sin publicar con su enlace de vista previa.",
    schedule: "Programa la publicación de un evento y la venta empezará a su hora.",
  },
  fr: {
    pins: "Épinglez les événements sur lesquels vous travaillez le plus : ils restent en haut de l’accueil.",
    describe: "Décrivez votre événement en une phrase, l’assistant prépare les billets.",
    preview: "Partagez un événement non publié grâce à son lien d’aperçu.",
    schedule: "Programmez la publication d’un événement : la vente s’ouvre toute seule à l’heure.",
  },
  de: {
    pins: "Heften Sie Veranstaltungen an, an denen Sie viel arbeiten. Sie bleiben oben auf der Startseite.",
    describe: "Beschreiben Sie Ihre Veranstaltung in einem Satz, der Assistent legt die Tickets an.",
    preview: "Teilen Sie eine unveröffentlichte Veranstaltung über ihren Vorschaulink.",
    schedule: "Planen Sie die Veröffentlichung, und der Vorverkauf startet von selbst.",
  },
  ru: {
    pins: "Закрепите мероприятия, с которыми работаете чаще всего: они останутся вверху главной страницы.",
    describe: "Опишите мероприятие одним предложением, и мастер подготовит билеты.",
    preview: "Поделитесь неопубликованным мероприятием по ссылке предпросмотра.",
    schedule: "Запланируйте публикацию, и продажи начнутся сами в нужное время.",
  },
  id: {
    pins: "Sematkan acara yang paling sering Anda kerjakan agar tetap di bagian atas beranda.",
    describe: "Jelaskan acara Anda dalam satu kalimat, dan panduan menyiapkan tiketnya.",
    preview: "Bagikan acara yang belum terbit lewat tautan pratinjaunya.",
    schedule: "Jadwalkan penerbitan acara, dan penjualan dimulai tepat waktu.",
  },
  "da-DK": {
    pins: "Fastgør de arrangementer, du arbejder mest med. De bliver øverst på forsiden.",
    describe: "Beskriv dit arrangement i én sætning, så opretter guiden billetterne.",
    preview: "Del et ikke-udgivet arrangement med dets forhåndsvisningslink.",
    schedule: "Planlæg udgivelsen, så starter billetsalget af sig selv.",
  },
  "nb-NO": {
    pins: "Fest arrangementene du jobber mest med. De blir liggende øverst på forsiden.",
    describe: "Beskriv arrangementet i én setning, så setter veiviseren opp billettene.",
    preview: "Del et upublisert arrangement med forhåndsvisningslenken.",
    schedule: "Planlegg publiseringen, så starter billettsalget av seg selv.",
  },
  "sv-SE": {
    pins: "Fäst de evenemang du arbetar mest med. De ligger kvar överst på startsidan.",
    describe: "Beskriv ditt evenemang i en mening så lägger guiden upp biljetterna.",
    preview: "Dela ett opublicerat evenemang med dess förhandslänk.",
    schedule: "Schemalägg publiceringen så öppnar försäljningen av sig själv.",
  },
  "fi-FI": {
    pins: "Kiinnitä tapahtumat, joiden parissa työskentelet eniten. Ne pysyvät etusivun kärjessä.",
    describe: "Kuvaile tapahtumasi yhdellä lauseella, niin ohjattu luonti luo liput.",
    preview: "Jaa julkaisematon tapahtuma esikatselulinkillä.",
    schedule: "Ajasta julkaisu, niin lipunmyynti alkaa itsestään.",
  },
  ja: {
    pins: "よく使うイベントをピン留めすると、ホームの一番上に表示されます。",
    describe: "イベントを一文で説明すれば、ウィザードがチケットを用意します。",
    preview: "公開前のイベントはプレビューリンクで共有できます。",
    schedule: "公開を予約すれば、販売は時間どおりに始まります。",
  },
};
