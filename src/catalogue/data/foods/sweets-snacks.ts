export default `
ids 2790-2899

# Prepared Foods / Frozen Desserts; 1 kg tub; freezer; cup scooped 133

0228 Caramel Ice Cream; cup scooped 150

# Sweets & Snacks / Chocolate & Confectionery; 100 g packet

# Sweets & Snacks / Savoury Snacks; 125 g packet

# Sweets & Snacks / Desserts & Frozen Treats; 500 g tub; freezer

# Sweets & Snacks / Biscuits, Cookies & Crackers; 200 g packet
`;
