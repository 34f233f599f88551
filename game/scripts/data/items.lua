-- What can lie in a bag. Its picture is icons/NAME.
return {
  coin = { text = 'Coin 金币' },
  flowers = { text = 'Flowers 花' },
  potion = { text = 'Potion 药水: heals 40', canUse = true },
  toadstool = { text = 'Toadstool 毒蘑菇' },
}
