/*
 * Renders the privacy policy from a list of titled sections into one static document. Each section
 * becomes a card with a heading, and each of its strings becomes a paragraph, in the order of the
 * list. The strings are plain text: React escapes them, so a tag written into one would show as
 * characters instead of taking effect. The page loads no module script, and its whole text stands
 * in the HTML. To change the policy, edit the list and the date, and leave the markup alone.
 */
import type { AppRelease } from "../release";
import { BrandMark, PRODUCT_TAGLINE, SectionCard } from "../ui";
import { type EntryFiles, Head, InlineScripts, renderHtml } from "./html";

/**
 * Written by hand and shown as it stands, behind "Last updated on". It doesn't follow
 * `release.builtAt`, as the day on the category sheet does, so a new build leaves it alone and an
 * edit of the sections has to bring it along. Being a string and not a `Date`, it reads the same
 * whatever the time zone or locale of the process that renders the page.
 */
const UPDATED = "1 January 2027";

/** What the application does with a household's data. A change of that changes this text. */
const SECTIONS: readonly { title: string; paragraphs: readonly string[] }[] = [
  {
    title: "Your data stays on your device",
    paragraphs: [
      "Recipes, pantries, stock, shopping lists, settings and photos are kept in this browser's own storage. No account is needed, and they leave this device only for what you choose yourself, as told below.",
      "The server delivers the application, tells it which version is the newest, and does the small tasks named below. Of a kitchen that belongs to no household it keeps only recipes that you import, until you have checked them. A cookie with a random number tells it which browser they belong to.",
    ],
  },
  {
    title: "A household's devices",
    paragraphs: [
      "Each device and each browser has a kitchen of its own until you connect it into a household. Then the server that delivers this application keeps the household's recipes, pantries, lists, plans, prices, shared settings and photos, so that every device gets what the others change. Whoever runs that server can read them.",
      "The server also lists the household's name, each device's name and kind, and when it joined and was last there. Leaving the household removes a device from that list, and deleting the household removes all of it.",
    ],
  },
  {
    title: "Camera, photos and microphone",
    paragraphs: [
      "Photos that you choose for your recipes and products are stored on this device. Some phones take them in the HEIF format, which few browsers can read: the server turns those into JPEG and keeps no copy.",
      "The camera starts only when you press Start camera, and goes off when its window closes. Nothing of its picture is kept but the photos that you take.",
      "Cook listens only after you have switched voice commands on and pressed Listen, until you pause it or leave. Provendi keeps nothing of what it hears. Your browser turns speech into words, though, and many browsers send the sound to their maker for that. Some read aloud in the same way.",
    ],
  },
  {
    title: "Barcodes",
    paragraphs: [
      "The barcode of a package is read on your device. For one that your household doesn't know yet, its digits go to the server, which asks Open Food Facts and, if that can't tell, UPCitemdb for the product's name and size. Both learn these digits and the server's address, and nothing of you. The photos stay in your kitchen: on this device, and on those of your household.",
      "Where a barcode doesn't tell what a package is, its photos are read by the AI that you have connected: by a model at OpenRouter, or by three while only free ones are allowed, perhaps twice. They get the photos of the barcode, the front and the size, and nothing else of your kitchen. If you have chosen ChatGPT or Poe for such photos, that account alone gets them, through the server. Without an account, they go nowhere.",
      "A saved product can be compared with others, and only when you press for it. One comparison sends its barcode to Open Food Facts and UPCitemdb, as above. The other sends its pictures, and nothing that you have typed, to a model of each maker that your OpenRouter account offers.",
      "A photographed till slip is read in the same way as soon as you finish it: the models get the photos of all its pages and our list of ingredients. An account that you have chosen for till slips reads them in their place. Without an account, they stay here.",
    ],
  },
  {
    title: "Recipe and video sources",
    paragraphs: [
      "When you import a recipe by its link, the server reads that page; for a video, its description and up to five pages that it links to. The sites learn the server's address, and nothing of you. Documents are read on your device, and their text goes to the server to be prepared. The result waits there, in a file of its own, until you save or cancel the import. One that you forget may go after a month, when others need its room.",
      "A search for recipes opens in a window of its own, at Google.",
      "A link to a recipe's source opens the other site in a window of its own. Where a recipe from the web has no cooking time, the server looks it up on the page that the recipe came from. The picture of an imported recipe, and one that you give by its web address, is loaded from its site. Nothing else comes from other sites before you open one.",
    ],
  },
  {
    title: "Artificial intelligence and other services",
    paragraphs: [
      "You can connect your own OpenRouter account. The page then talks to OpenRouter directly: you sign in on OpenRouter's own site, and the key that it gives out is kept encrypted on this device. While the app is open, it asks OpenRouter now and then whether the key is still good. Disconnecting removes the key from the device.",
      "While an account is connected, OpenRouter gets the text of every recipe document that you upload and the photos of every recipe that you scan, together with our list of ingredients. It passes them on to the makers of up to six models, whose answers are kept on this device until you save or discard the recipe. Each maker has rules of its own for what it receives. Without an account, photos that you scan stay on this device, and of a document only the server gets the text, to prepare it.",
      "You can also connect Gemini, with a code of your own Google account. The code lies encrypted in this browser, where only the server of this application can open it. The server uses it to ask Google whether it is still good and to pass on the photos of recipes that you scan, and keeps neither code nor photos. Google's rules hold for what it receives, and Google charges your account there. Disconnecting removes the code from this browser; it stays valid at Google until you delete it there.",
      "While Gemini is connected, it reads photos of up to eight pages in place of the models at OpenRouter. If you choose free recipe reading instead, the photos go through OpenRouter to MiniMax alone, which may keep photos and text and use them to improve its services.",
      "Only free models may be used until you allow paid ones on this device. OpenRouter charges your account there, never through us.",
      "An AI website that you open by hand gets nothing from this application. Reading photos through Google Drive, Poe or ChatGPT needs a server that offers it, which this release's own doesn't. This release connects to no browser extension.",
    ],
  },
  {
    title: "Downloaded files",
    paragraphs: ["Files that you download from Provendi are yours. Whoever has such a file can read it."],
  },
  {
    title: "What you control",
    paragraphs: [
      "You can change or delete every recipe, ingredient and list in the application. Clearing this site's data in your browser's settings removes everything from the device, and nobody can bring it back.",
    ],
  },
];

/**
 * Lets the brand in the header look like a heading though it is a link: it takes the colour around
 * it and has no underline. React adds the unit to a bare number here, so 10 becomes
 * `margin-inline-start:10px`, which is the left side in this English page. As an inline style it
 * outweighs the stylesheets' ordinary rules for links, hover colours included, so a change of
 * these three properties belongs here and not in the CSS.
 */
const PLAIN_LINK = { color: "inherit", textDecoration: "none", marginInlineStart: 10 };

/**
 * Works from its arguments and the constants above alone, and answers with the finished text,
 * doctype included. `publicOrigin` has to come without a slash at its end, because the path is
 * appended as it is: an origin plus `/privacy` makes the address, and a slash too many would give
 * `//privacy`. `Head` uses that address twice, for `og:url` and for the canonical link. When the
 * origin is undefined or empty, the address is falsy too, and both tags are left out while the
 * rest of the page stays the same.
 */
export function renderPrivacyPage(release: AppRelease, files: EntryFiles, publicOrigin?: string): string {
  // The early scripts come first in the body, ahead of the content. `Head` gets no children here,
  // so unlike the main document this one has neither the module script nor its preloads, and the
  // link in the header opens the application by an ordinary page load. The layout is fixed to
  // "tablet" in the markup, where the sign-in and publisher pages say "phone". Titles serve as
  // keys among the cards and whole paragraphs as keys within a card, so no title may occur twice,
  // nor a paragraph within one section.
  return renderHtml(
    <Head
      title="Privacy & Security Policy | Provendi AI"
      description="Privacy, data handling, permissions, connections, and security information for Provendi."
      address={publicOrigin && `${publicOrigin}/privacy`}
      release={release}
      files={files}
    />,
    <>
      <InlineScripts codes={files.earlyScripts} />
      <main className="pv-page" data-device-layout="tablet">
        <div className="pv-mobile-surface">
          <header className="pv-brand-header">
            <a className="pv-brand-lockup" href="/framework/" aria-label="Open Provendi AI" style={PLAIN_LINK}>
              <BrandMark />
              <span className="pv-brand-title">Provendi AI</span>
              <span className="pv-brand-tagline">{PRODUCT_TAGLINE}</span>
            </a>
          </header>
          <div className="pv-screen">
            <div>
              <h1>Privacy & Security Policy</h1>
              <p className="pv-body-muted">Last updated on {UPDATED}</p>
            </div>
            {SECTIONS.map(({ title, paragraphs }) => (
              <SectionCard key={title}>
                <h2 className="pv-section-title">{title}</h2>
                {paragraphs.map((paragraph) => (
                  <p key={paragraph}>{paragraph}</p>
                ))}
              </SectionCard>
            ))}
          </div>
        </div>
      </main>
    </>,
  );
}
