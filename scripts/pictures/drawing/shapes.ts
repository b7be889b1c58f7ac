/**
 * What the drawings of the picture package lack: vessels that tell a sauce from a spice, and some common foods. Each is
 * drawn flat on a field of 256 by 256; light and shadow come from the frame around it. `currentColor` is the colour of
 * the food. Parts with the class "flat" lie on another part and keep their plain colour.
 */
export const SHAPES = {
  // Vessels
  jar: `
    <rect x="50" y="62" width="156" height="176" rx="34" fill="#dcebf5"/>
    <path d="M64 112c20 8 40-6 64 0s44-4 64 0v84c0 18-10 28-28 28H92c-18 0-28-10-28-28z" fill="currentColor"/>
    <rect x="56" y="20" width="144" height="44" rx="14" fill="#f0b06a"/>
    <rect class="flat" x="172" y="84" width="10" height="92" rx="5" fill="#fff" opacity=".55"/>`,
  bottle: `
    <path d="M104 66h48v26c0 18 34 26 34 62v60c0 18-10 28-28 28H98c-18 0-28-10-28-28v-60c0-36 34-44 34-62z" fill="currentColor"/>
    <rect x="98" y="14" width="60" height="50" rx="12" fill="#f4e3c8"/>
    <path d="M70 150h116v54H70z" fill="#fff6e6"/>
    <rect class="flat" x="92" y="168" width="72" height="18" rx="9" fill="currentColor" opacity=".75"/>`,
  wine: `
    <path d="M108 50h40v44c0 22 30 24 30 58v66c0 16-8 24-24 24h-52c-16 0-24-8-24-24v-66c0-34 30-36 30-58z" fill="currentColor"/>
    <rect x="104" y="12" width="48" height="46" rx="10" fill="#c98f4e"/>
    <path d="M78 156h100v50H78z" fill="#fff6e6"/>`,
  vial: `
    <path d="M84 112h88c14 6 22 18 22 34v62c0 20-12 32-32 32H94c-20 0-32-12-32-32v-62c0-16 8-28 22-34z" fill="currentColor"/>
    <rect x="90" y="76" width="76" height="40" rx="10" fill="#4b4a5c"/>
    <path d="M110 78c-6-34 2-62 18-62s24 28 18 62z" fill="#e8746a"/>
    <rect x="62" y="158" width="132" height="48" fill="#fff6e6"/>`,
  glass: `
    <path d="M58 24h140l-16 196c-1 12-8 18-20 18H94c-12 0-19-6-20-18z" fill="#dcebf5"/>
    <path d="M70 70h116l-12 142c-1 9-6 13-14 13H96c-8 0-13-4-14-13z" fill="currentColor"/>
    <path class="flat" d="M160 44h14l-10 130h-10z" fill="#fff" opacity=".45"/>`,
  tin: `
    <path d="M48 44h160v170c0 34-160 34-160 0z" fill="#c9cdd8"/>
    <path d="M48 78c20 18 140 18 160 0v108c-20 18-140 18-160 0z" fill="currentColor"/>
    <ellipse cx="128" cy="44" rx="80" ry="25" fill="#e9ebf2"/>
    <ellipse class="flat" cx="128" cy="45" rx="62" ry="16" fill="#bfc4d2"/>`,
  carton: `
    <path d="M66 92h124v132c0 10-6 16-16 16H82c-10 0-16-6-16-16z" fill="#f8f4ee"/>
    <path d="M92 46h72l26 46H66z" fill="currentColor"/>
    <rect x="84" y="16" width="88" height="32" rx="8" fill="#f8f4ee"/>
    <path d="M66 138c42 22 82-20 124 0v54c-42-20-82 22-124 0z" fill="currentColor"/>`,
  tub: `
    <path d="M38 88h180l-18 122c-2 18-14 28-32 28H88c-18 0-30-10-32-28z" fill="#fbf7f0"/>
    <path d="M46 128h164l-8 54H54z" fill="currentColor"/>
    <ellipse cx="128" cy="84" rx="100" ry="32" fill="#fffdf8"/>
    <path d="M44 82c20-16 30-10 46-24 12-22 30-34 44-36 2 14 16 16 30 26 14 14 34 16 48 34 0 30-168 30-168 0z" fill="currentColor"/>`,
  bowl: `
    <path d="M30 128C60 96 92 40 128 40s68 56 98 88c0 34-196 34-196 0z" fill="currentColor"/>
    <path d="M16 126c60 28 164 28 224 0-2 50-30 88-72 104 0 14-80 14-80 0-42-16-70-54-72-104z" fill="#7f9fdc"/>`,
  grains: `
    <path d="M30 128c22-40 58-72 98-72s76 32 98 72c0 34-196 34-196 0z" fill="currentColor"/>
    <g class="flat" fill="#fff" opacity=".5">
      <ellipse cx="84" cy="104" rx="11" ry="7"/><ellipse cx="118" cy="78" rx="11" ry="7" transform="rotate(-30 118 78)"/>
      <ellipse cx="150" cy="100" rx="11" ry="7" transform="rotate(35 150 100)"/><ellipse cx="112" cy="124" rx="11" ry="7" transform="rotate(20 112 124)"/>
      <ellipse cx="184" cy="122" rx="11" ry="7" transform="rotate(-20 184 122)"/><ellipse cx="60" cy="130" rx="11" ry="7" transform="rotate(-40 60 130)"/>
    </g>
    <g class="flat" fill="#3a1230" opacity=".32">
      <ellipse cx="100" cy="90" rx="11" ry="7" transform="rotate(40 100 90)"/><ellipse cx="140" cy="72" rx="11" ry="7" transform="rotate(15 140 72)"/>
      <ellipse cx="172" cy="100" rx="11" ry="7" transform="rotate(-35 172 100)"/><ellipse cx="134" cy="116" rx="11" ry="7" transform="rotate(-10 134 116)"/>
      <ellipse cx="82" cy="126" rx="11" ry="7" transform="rotate(10 82 126)"/><ellipse cx="158" cy="128" rx="11" ry="7" transform="rotate(30 158 128)"/>
    </g>
    <path d="M16 126c60 28 164 28 224 0-2 50-30 88-72 104 0 14-80 14-80 0-42-16-70-54-72-104z" fill="#e8a25c"/>`,
  dish: `
    <path d="M14 104c0 74 44 120 74 128 0 12 80 12 80 0 30-8 74-54 74-128z" fill="#f3ede4"/>
    <ellipse cx="128" cy="104" rx="114" ry="46" fill="#fffaf2"/>
    <ellipse cx="128" cy="108" rx="94" ry="33" fill="currentColor"/>
    <path class="flat" d="M70 104c24-16 56-18 82-12-22 2-50 6-82 12z" fill="#fff" opacity=".5"/>`,
  packet: `
    <path d="M58 30h140l-6 22c10 50 10 106 0 152l6 24H58l6-24c-10-46-10-102 0-152z" fill="currentColor"/>
    <ellipse cx="128" cy="130" rx="46" ry="50" fill="#fff6e6"/>
    <path class="flat" d="M62 44h132v6H62zm0 162h132v6H62z" fill="#fff" opacity=".5"/>`,

  // Vegetables, fruit and herbs
  root: `
    <path d="M120 88C92 66 78 44 82 14c26 8 40 26 44 50 4-28 20-46 50-52 4 32-14 58-42 76z" fill="#63b23c"/>
    <path d="M128 80c48-14 92 12 92 62 0 42-36 64-70 74-6 14-12 22-22 28-10-6-16-14-22-28-34-10-70-32-70-74 0-50 44-76 92-62z" fill="currentColor"/>`,
  cauliflower: `
    <path d="M22 126c-6 60 40 110 106 110s112-50 106-110c-30 10-50 34-60 50H82c-10-16-30-40-60-50z" fill="#7cc04b"/>
    <path d="M62 176c-26-6-36-48-8-62-8-34 26-56 50-44 12-26 56-26 68 0 28-10 54 18 42 46 24 18 12 54-14 60-40 22-98 22-138 0z" fill="currentColor"/>
    <g class="flat" fill="none" stroke="#a06a3a" stroke-opacity=".3" stroke-width="7" stroke-linecap="round">
      <path d="M84 106c8-14 28-14 36 0m16-8c10-12 28-10 34 4m-92 38c8-12 28-12 34 2m20 0c6-14 28-16 38-2"/></g>
    <path d="M42 170c40 0 66 20 86 52 20-32 46-52 86-52-10 40-44 66-86 66s-76-26-86-66z" fill="#8fd058"/>`,
  stalks: `
    <path d="M84 100C44 86 34 48 50 16c26 6 42 26 46 52C98 40 110 22 132 12c18 16 22 36 16 58 14-22 36-32 60-28 0 36-24 58-58 62z" fill="#5fb044"/>
    <path d="M78 92h30l10 136c0 14-30 14-34 0z" fill="currentColor"/>
    <path d="M148 92h30l-8 136c-4 14-34 14-34 0z" fill="currentColor"/>
    <path d="M110 86h36l-4 146c-2 12-26 12-28 0z" fill="currentColor"/>`,
  asparagus: `
    <path d="M70 232 60 90c-2-26 8-50 20-66 14 16 24 38 24 62l4 146z" fill="currentColor"/>
    <path d="M148 232l4-146c0-24 10-46 24-62 12 16 22 40 20 66l-10 142z" fill="currentColor"/>
    <path d="M106 238V84c0-28 8-52 22-70 14 18 22 42 22 70v154z" fill="currentColor"/>
    <path class="flat" d="m112 92 16-16 16 16-16 12zm0 48 16-14 16 14-16 12zM68 96l14-14 14 14-14 12zm92 0 14-14 14 14-14 12z" fill="#54306a" opacity=".4"/>
    <path d="M50 172h156v28H50z" fill="#e8746a"/>`,
  pumpkin: `
    <path d="M120 70c-4-24 2-40 22-54l18 12c-14 12-18 24-16 42z" fill="#6a9a3c"/>
    <ellipse cx="66" cy="148" rx="50" ry="76" fill="currentColor"/><ellipse cx="190" cy="148" rx="50" ry="76" fill="currentColor"/>
    <ellipse cx="128" cy="150" rx="52" ry="84" fill="currentColor"/>`,
  gourd: `
    <path d="M118 40c-2-12 2-20 12-28l14 8c-6 8-8 14-6 22z" fill="#6a9a3c"/>
    <path d="M128 34c30 0 42 22 38 54-2 24 48 42 48 90 0 42-38 64-86 64s-86-22-86-64c0-48 50-66 48-90-4-32 8-54 38-54z" fill="currentColor"/>`,
  artichoke: `
    <path d="M112 200h32l6 40h-44z" fill="#8fb85a"/>
    <path d="M128 14c30 22 42 54 40 92H88c-2-38 10-70 40-92z" fill="currentColor"/>
    <path d="M66 58c36 14 56 44 58 92H52C42 116 48 84 66 58zM190 58c-36 14-56 44-58 92h72c10-34 4-66-14-92z" fill="currentColor"/>
    <path d="M128 78c32 24 46 58 42 98H86c-4-40 10-74 42-98z" fill="currentColor"/>
    <path d="M36 108c44 10 78 44 92 104-50 8-98-30-92-104zM220 108c-44 10-78 44-92 104 50 8 98-30 92-104z" fill="currentColor"/>`,
  mushroom: `
    <path d="M100 138h56c-2 32 6 52 12 74 0 30-80 30-80 0 6-22 14-42 12-74z" fill="#f8ecd8"/>
    <path d="M20 134c0-64 48-108 108-108s108 44 108 108c0 30-52 38-108 38S20 164 20 134z" fill="currentColor"/>`,
  berry: `
    <path d="M128 62C108 54 96 38 98 18c14 2 24 8 30 20 6-12 16-18 30-20 2 20-10 36-30 44z" fill="#63b23c"/>
    <circle cx="128" cy="212" r="30" fill="currentColor"/><circle cx="90" cy="184" r="33" fill="currentColor"/><circle cx="166" cy="184" r="33" fill="currentColor"/>
    <circle cx="60" cy="140" r="33" fill="currentColor"/><circle cx="196" cy="140" r="33" fill="currentColor"/><circle cx="74" cy="94" r="33" fill="currentColor"/>
    <circle cx="182" cy="94" r="33" fill="currentColor"/><circle cx="128" cy="82" r="34" fill="currentColor"/><circle cx="104" cy="136" r="34" fill="currentColor"/>
    <circle cx="152" cy="138" r="34" fill="currentColor"/><circle cx="128" cy="178" r="31" fill="currentColor"/>`,
  halves: `
    <ellipse cx="128" cy="132" rx="110" ry="106" fill="currentColor"/><ellipse class="flat" cx="128" cy="132" rx="110" ry="106" fill="#3a1230" opacity=".14"/>
    <ellipse cx="128" cy="134" rx="92" ry="88" fill="currentColor"/>
    <ellipse class="flat" cx="128" cy="136" rx="42" ry="40" fill="#fff3c4" opacity=".55"/>
    <g class="flat" fill="#4a2238"><ellipse cx="112" cy="120" rx="8" ry="11"/><ellipse cx="144" cy="122" rx="8" ry="11"/>
    <ellipse cx="128" cy="144" rx="8" ry="11"/><ellipse cx="104" cy="150" rx="8" ry="11"/><ellipse cx="154" cy="152" rx="8" ry="11"/></g>`,
  plum: `
    <path d="M132 62c0-24 10-42 36-50 6 26-8 44-36 50z" fill="#63b23c"/>
    <path d="M128 62c44-22 98 8 98 74 0 62-44 104-98 104s-98-42-98-104c0-66 54-96 98-74z" fill="currentColor"/>
    <path class="flat" d="M128 64c-18 40-18 110 2 172" fill="none" stroke="#4a1240" stroke-opacity=".22" stroke-width="9" stroke-linecap="round"/>`,
  bunch: `
    <path d="M120 244C104 196 76 150 44 122l8-8c32 20 58 48 76 88 0-40-2-80 0-116h8c0 40 0 80-2 116 18-40 40-66 70-88l8 8c-32 28-58 74-72 122z" fill="#7cc04b"/>
    <g><path transform="translate(50 112) rotate(-34) scale(0.95)" d="m0 44-8-22-26 12 4-18-24-10 18-12-10-24 22 6 8-20 14 14 2-24 2 24 14-14 8 20 22-6-10 24 18 12-24 10 4 18-26-12z" fill="currentColor" stroke="currentColor" stroke-width="11" stroke-linejoin="round"/></g>
    <g><path transform="translate(206 112) rotate(34) scale(0.95)" d="m0 44-8-22-26 12 4-18-24-10 18-12-10-24 22 6 8-20 14 14 2-24 2 24 14-14 8 20 22-6-10 24 18 12-24 10 4 18-26-12z" fill="currentColor" stroke="currentColor" stroke-width="11" stroke-linejoin="round"/></g>
    <g><path transform="translate(128 68) rotate(0) scale(1.15)" d="m0 44-8-22-26 12 4-18-24-10 18-12-10-24 22 6 8-20 14 14 2-24 2 24 14-14 8 20 22-6-10 24 18 12-24 10 4 18-26-12z" fill="currentColor" stroke="currentColor" stroke-width="11" stroke-linejoin="round"/></g>
    <rect x="98" y="196" width="60" height="20" rx="10" fill="#e8746a"/>`,
  greens: `
    <path d="M124 236C50 196 14 146 20 82c46 8 90 60 112 146z" fill="currentColor"/>
    <path d="M132 236c74-40 110-90 104-154-46 8-90 60-112 146z" fill="currentColor"/>
    <path d="M122 236C66 168 56 100 84 34c40 26 58 104 48 196z" fill="currentColor"/>
    <path d="M134 236c56-68 66-136 38-202-40 26-58 104-48 196z" fill="currentColor"/>
    <path d="M128 238c-40-70-40-150 0-224 40 74 40 154 0 224z" fill="currentColor"/>
    <path class="flat" d="M128 226V70M112 214C90 170 82 120 88 76M144 214c22-44 30-94 24-138" fill="none" stroke="#fff" stroke-opacity=".4" stroke-width="7" stroke-linecap="round"/>
    <rect x="92" y="196" width="72" height="20" rx="10" fill="#e8746a"/>`,
  pods: `
    <path d="M22 196c-6-8-2-18 8-18 78 0 136-40 168-112 4-10 18-10 20 0 0 90-100 168-196 130z" fill="currentColor"/>
    <path d="M16 128c-6-8 0-18 10-18 60-4 104-34 128-84 6-10 20-8 20 4-6 78-86 138-158 98z" fill="currentColor"/>
    <path d="M76 234c-8-6-6-18 4-20 64-10 108-46 134-104 6-10 20-6 20 6-6 84-86 150-158 118z" fill="currentColor"/>`,
  sprig: `
    <g fill="currentColor"><path d="M120 236c-14-80-8-150 22-220 10 2 14 6 14 14-22 66-26 128-16 204-4 8-14 8-20 2z"/>
    <path d="M116 190C70 190 44 168 34 138c40-6 70 14 82 52zM112 138C70 132 50 108 46 76c38 0 62 24 66 62zM120 88C90 76 78 52 82 24c30 6 44 32 38 64z"/>
    <path d="M136 190c46 0 72-22 82-52-40-6-70 14-82 52zM138 138c42-6 62-30 66-62-38 0-62 24-66 62z"/></g>`,
  needles: `
    <path d="M120 240 126 24c1-8 7-8 8 0l6 216c-4 6-16 6-20 0z" fill="#a07a50"/>
    <g fill="none" stroke="currentColor" stroke-width="13" stroke-linecap="round">
    <path d="m128 216-54-44m54 14-56-46m56 16-54-48m54 18-48-48m48 18-40-46m40 18-28-42m28 176 54-44m-54 14 56-46m-56 16 54-48m-54 18 48-48m-48 18 40-46m-40 18 28-42M130 60V18"/></g>`,
  leaf: `
    <path d="M44 222c-30-90 20-186 172-200 6 130-50 214-150 196l-8 20z" fill="currentColor"/>
    <path class="flat" d="M50 230C84 150 130 96 190 50" fill="none" stroke="#fff" stroke-opacity=".45" stroke-width="9" stroke-linecap="round"/>`,
  seaweed: `
    <g fill="none" stroke="currentColor" stroke-width="34" stroke-linecap="round"><path d="M74 228c-30-50 30-70 6-112s8-62-8-92"/>
    <path d="M188 228c30-46-30-64-8-104s-10-52 6-84"/><path d="M130 232c-26-56 26-84 0-124s10-60-2-88"/></g>`,

  // Meat and fish
  fillet: `
    <path d="M20 150c10-70 90-110 180-104 36 4 46 40 30 76-24 56-80 96-150 92-40-2-66-28-60-64z" fill="currentColor"/>
    <g class="flat" fill="none" stroke="#fff" stroke-opacity=".55" stroke-width="10" stroke-linecap="round">
    <path d="M70 126c4 22 14 40 32 54M112 94c4 28 18 54 42 72M158 78c2 24 14 44 34 58"/></g>`,
  sausage: `
    <path d="M30 78c-22 34 8 66 44 60 50-6 96-34 128-66 26-26-6-70-40-46C126 52 96 64 66 66c-14 0-28 2-36 12z" fill="currentColor"/>
    <path d="M34 178c-22 34 8 62 44 58 54-6 106-36 140-70 26-28-6-70-40-46-36 26-72 42-108 46-14 2-28 2-36 12z" fill="currentColor"/>`,
  mince: `
    <ellipse cx="128" cy="194" rx="118" ry="42" fill="#f3ede4"/>
    <path d="M34 184C46 130 78 66 128 62s84 68 94 122c-30 34-158 34-188 0z" fill="currentColor"/>
    <g class="flat" fill="none" stroke="#fff" stroke-opacity=".42" stroke-width="10" stroke-linecap="round"><path d="M66 168c8-22 24-24 32-6s22 14 28-4M112 92c12-12 26-8 28 6s16 14 22 8M146 150c6-20 22-20 30-4s20 12 22 4M84 128c8-16 22-16 28-2"/></g>
    <g class="flat" fill="none" stroke="#5a1226" stroke-opacity=".3" stroke-width="10" stroke-linecap="round"><path d="M62 188c14-12 30-12 42 0m20-4c12-14 32-14 42 2M96 110c10-14 24-12 30 0s18 14 26 4m-22 20c10-10 24-10 30 2"/></g>`,
  slices: `
    <ellipse cx="88" cy="104" rx="72" ry="68" fill="currentColor"/><ellipse cx="172" cy="122" rx="70" ry="68" fill="currentColor"/>
    <ellipse cx="120" cy="164" rx="76" ry="70" fill="currentColor"/>
    <g class="flat" fill="#fff" opacity=".55"><circle cx="92" cy="150" r="9"/><circle cx="132" cy="136" r="7"/><circle cx="150" cy="176" r="10"/>
    <circle cx="108" cy="194" r="8"/><circle cx="194" cy="104" r="8"/><circle cx="64" cy="84" r="8"/><circle cx="104" cy="62" r="7"/></g>`,
  crumbed: `
    <path d="M24 136c-8-50 50-96 110-94 58 0 104 36 98 88-4 46-44 50-70 74-32 24-84 16-106-12-18-18-30-30-32-56z" fill="currentColor"/>
    <g class="flat" fill="#fff" opacity=".42"><circle cx="78" cy="112" r="8"/><circle cx="124" cy="84" r="7"/><circle cx="168" cy="108" r="8"/><circle cx="122" cy="146" r="8"/><circle cx="90" cy="172" r="7"/><circle cx="184" cy="146" r="7"/></g>
    <g class="flat" fill="#6a2a12" opacity=".3"><circle cx="100" cy="92" r="7"/><circle cx="146" cy="122" r="7"/><circle cx="72" cy="144" r="7"/><circle cx="150" cy="172" r="8"/><circle cx="192" cy="92" r="7"/><circle cx="118" cy="188" r="6"/></g>`,
  shell: `
    <path d="M128 232c-20 0-26-12-34-22C44 190 18 144 22 96c30-56 182-56 212 0 4 48-22 94-72 114-8 10-14 22-34 22z" fill="currentColor"/>
    <g class="flat" fill="none" stroke="#3a1230" stroke-opacity=".25" stroke-width="9" stroke-linecap="round"><path d="M128 210V66M108 206 72 78M148 206l36-128M92 194 38 112M164 194l54-82"/></g>`,

  // Dairy, dry goods and bakery
  block: `
    <path d="M24 108 128 60l104 48v70l-104 54L24 178z" fill="currentColor"/>
    <path class="flat" d="M24 108 128 60l104 48-104 50z" fill="#fff" opacity=".38"/>
    <path class="flat" d="m128 158 104-50v70l-104 54z" fill="#5a2450" opacity=".13"/>`,
  wheel: `
    <path d="M16 112v52c0 34 50 62 112 62s112-28 112-62v-52z" fill="currentColor"/>
    <ellipse cx="128" cy="110" rx="112" ry="62" fill="currentColor"/>
    <path class="flat" d="M128 110 226 80c22 22 16 50-12 70z" fill="#fff6cf"/><path class="flat" d="M128 110v56l86 40v-56z" fill="#f6dc8e"/>`,
  bun: `
    <path d="M16 146c0-66 50-108 112-108s112 42 112 108c0 10-8 16-18 16H34c-10 0-18-6-18-16z" fill="currentColor"/>
    <path d="M22 166h212c4 38-18 56-48 56H70c-30 0-52-18-48-56z" fill="currentColor"/>
    <g class="flat" fill="#fff6dc" opacity=".85"><ellipse cx="92" cy="86" rx="10" ry="6" transform="rotate(-25 92 86)"/><ellipse cx="134" cy="70" rx="10" ry="6"/><ellipse cx="172" cy="92" rx="10" ry="6" transform="rotate(30 172 92)"/><ellipse cx="122" cy="112" rx="10" ry="6" transform="rotate(15 122 112)"/><ellipse cx="68" cy="122" rx="10" ry="6" transform="rotate(-30 68 122)"/></g>`,
  sheets: `
    <path d="m16 172 116 50 108-54-116-46z" fill="currentColor"/><path d="m16 132 116 50 108-54L124 82z" fill="currentColor"/>
    <path d="m16 92 116 50 108-54L124 42z" fill="currentColor"/>`,
  balls: `
    <circle cx="82" cy="162" r="62" fill="currentColor"/><circle cx="178" cy="166" r="60" fill="currentColor"/><circle cx="130" cy="90" r="62" fill="currentColor"/>`,
  nest: `
    <ellipse cx="128" cy="152" rx="116" ry="74" fill="currentColor"/>
    <g class="flat" fill="none" stroke="#b05a12" stroke-opacity=".38" stroke-width="6" stroke-linecap="round">
    <path d="M22 148c8-44 60-66 112-64s96 26 102 66M34 176c0-46 48-72 98-70s86 26 90 62M54 196c-8-42 32-68 76-68s76 22 72 58M80 212c-18-32 10-62 48-62s58 24 44 56M106 220c-16-22-4-46 24-46s38 26 22 46"/></g>
    <path d="M66 118c10-42 40-62 76-62 30 0 50 18 56 44-16 24-100 34-132 18z" fill="currentColor"/>
    <g class="flat" fill="none" stroke="#b05a12" stroke-opacity=".38" stroke-width="6" stroke-linecap="round"><path d="M78 112c10-28 34-42 62-42s42 12 48 28M98 116c8-18 24-28 44-28s28 6 32 16"/></g>`,
  tubes: `
    <path d="m28 118 92-78 34 40-92 78z" fill="currentColor"/><path d="m88 204 96-74 32 42-96 74z" fill="currentColor"/><path d="m134 76 82-30 18 48-82 30z" fill="currentColor"/>
    <g class="flat" fill="#8a4a12" opacity=".45"><ellipse cx="45" cy="138" rx="12" ry="20" transform="rotate(-40 45 138)"/><ellipse cx="104" cy="225" rx="12" ry="20" transform="rotate(-38 104 225)"/><ellipse cx="143" cy="100" rx="11" ry="20" transform="rotate(-20 143 100)"/></g>`,
  nuts: `
    <path d="M20 150c-6-50 30-110 74-122 40 30 44 96 16 134-22 30-84 30-90-12z" fill="currentColor"/>
    <path d="M120 92c20-46 70-66 112-54 12 46-18 104-62 116-36 10-66-22-50-62z" fill="currentColor"/>
    <path d="M92 222c-14-40 20-74 68-70 44 4 74 26 82 52-18 28-64 44-100 40-26-2-44-8-50-22z" fill="currentColor"/>
    <g class="flat" fill="none" stroke="#3a1210" stroke-opacity=".25" stroke-width="7" stroke-linecap="round"><path d="M90 52c-24 24-38 60-38 92M218 54c-32 8-62 34-76 66M222 204c-30-16-70-22-104-12"/></g>`,
  sticks: `
    <g><rect x="-104" y="-17" width="208" height="34" rx="17" transform="translate(112 96) rotate(-38)" fill="currentColor"/></g>
    <g><rect x="-104" y="-17" width="208" height="34" rx="17" transform="translate(150 160) rotate(-38)" fill="currentColor"/></g>
    <rect x="-106" y="-17" width="212" height="34" rx="17" transform="translate(130 128) rotate(-62)" fill="currentColor"/>`,
  sheet: `
    <path d="M40 60c4-12 12-18 24-18l134 6c12 0 20 8 20 20l-6 130c0 12-8 18-20 18L58 212c-12 0-20-8-20-20z" fill="currentColor"/>
    <g class="flat" fill="#5a2a12" opacity=".28"><circle cx="82" cy="88" r="6"/><circle cx="128" cy="90" r="6"/><circle cx="174" cy="92" r="6"/><circle cx="82" cy="130" r="6"/><circle cx="128" cy="132" r="6"/><circle cx="174" cy="134" r="6"/><circle cx="80" cy="172" r="6"/><circle cx="126" cy="174" r="6"/><circle cx="172" cy="176" r="6"/></g>`,
  disc: `
    <ellipse cx="128" cy="150" rx="110" ry="76" fill="currentColor"/><ellipse cx="128" cy="126" rx="110" ry="78" fill="currentColor"/>
    <g class="flat" fill="#6a2a12" opacity=".2"><ellipse cx="86" cy="108" rx="16" ry="9"/><ellipse cx="152" cy="96" rx="14" ry="8"/><ellipse cx="128" cy="146" rx="18" ry="10"/><ellipse cx="184" cy="134" rx="12" ry="7"/><ellipse cx="64" cy="144" rx="11" ry="6"/></g>`,
  cubes: `
    <path d="m20 168 54-26 54 26v46l-54 28-54-28z" fill="currentColor"/><path d="m128 168 54-26 54 26v46l-54 28-54-28z" fill="currentColor"/><path d="m74 70 54-26 54 26v48l-54 28-54-28z" fill="currentColor"/>
    <path class="flat" d="m20 168 54-26 54 26-54 26zm108 0 54-26 54 26-54 26zM74 70l54-26 54 26-54 26z" fill="#fff" opacity=".42"/>`,
};

/**
 * Decides between the two kinds of drawing, and narrows the name so that SHAPES can be indexed
 * with it. A name that is a key here is drawn from its markup; any other is taken for an emoji and
 * needs a file in the picture package, or reading the table throws. Only a shape can take its
 * colour from the shelf or from the food beside it. A new key may be used in the table at once,
 * but it counts as a food unless it is also added to VESSELS in choosePicture.ts.
 */
export function isShape(name: string): name is keyof typeof SHAPES {
  // Looks at the object's own keys only. With the `in` operator, inherited names such as
  // "constructor" would pass as shapes and yield a function where markup is expected. The match is
  // exact: "jar" is a shape, while "Jar", "🍋" and an empty name are not.
  return Object.hasOwn(SHAPES, name);
}
